import { memo, type ReactNode } from 'react';
import { StyleSheet } from '@/ui/style';
import { BottomBar, FormPage } from './FormPage';

interface Props {
  renderTextArea: () => ReactNode;
  renderPassword: () => ReactNode;
  renderAdvance?: () => ReactNode;
  /** Between the form and the bar of the button: the mnemonic forms suggest words there. */
  renderSuggestions?: () => ReactNode;
  renderButton: () => ReactNode;
}

/** The page of every import form. */
export const ImportFormBase = memo(function ImportFormBase({
  renderTextArea,
  renderPassword,
  renderAdvance,
  renderSuggestions,
  renderButton,
}: Props) {
  return (
    <FormPage
      contentStyle={styles.form}
      footer={
        <>
          {renderSuggestions?.()}
          <BottomBar style={styles.bar}>{renderButton()}</BottomBar>
        </>
      }
    >
      {renderTextArea()}
      {renderPassword()}
      {renderAdvance?.()}
    </FormPage>
  );
});

const styles = StyleSheet.create({
  form: { paddingHorizontal: 15, paddingTop: 20, paddingBottom: 30 },
  bar: { paddingTop: 10 },
});
