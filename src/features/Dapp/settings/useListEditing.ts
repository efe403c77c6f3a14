import { useLayoutEffect, useState } from 'react';
import { t } from '@/i18n/translate';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { type ScreenProps, useScreenHandlers } from '@/ui/navigation/withScreenComponent';
import { color } from '@/ui/style';

type DappId = string | number;

/** The state of a list that its header's button lets the user edit; one row at most offers to go. */
export function useListEditing({ navigation, route }: ScreenProps) {
  const [editing, setEditing] = useState(false);
  const [confirmingDeleteId, setDeleteId] = useState<DappId>();
  const resetDelete = () => setDeleteId(undefined);

  useScreenHandlers({
    handleEdit: () => setEditing(true),
    finishEdit: () => {
      setEditing(false);
      resetDelete();
    },
  });

  useLayoutEffect(() => {
    if (!route) return;
    const button = editing ? { id: 'finishEdit', title: t('done') } : { id: 'handleEdit', title: t('edit') };
    navigation?.setOptions({
      headerRight: () =>
        renderHeaderButtons(route, { ...button, tintColor: color.main, testID: 'editDapps' }),
    });
  }, [navigation, route, editing]);

  return { editing, confirmingDeleteId, setDeleteId, resetDelete };
}

export type ListEditing = ReturnType<typeof useListEditing>;
