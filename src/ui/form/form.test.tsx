import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { createRef } from 'react';
import { type TextInput, View } from 'react-native';
import { describe, expect, it, vi } from 'vitest';
import { Form } from './Form';
import { FormAnimated, type FormAnimatedHandle } from './FormAnimated';
import { FormCheckbox } from './FormCheckbox';
import { FormInput } from './FormInput';
import { FormPasswordStrengthChecker } from './FormPasswordStrengthChecker';
import { FormTextArea, type FormTextAreaHandle } from './FormTextArea';
import { NewFormInput } from './NewFormInput';
import { type FormRule, validate } from './validate';

describe('Validation', () => {
  it('reports fields and messages in the order of the rules', () => {
    const rules = {
      words: {
        validate: [
          { validator: 'isLength', arguments: [1], message: 'empty' },
          { validator: (text: string) => text.split(' ').length === 12, message: 'not twelve' },
        ] satisfies FormRule[],
      },
      name: { validate: [{ validator: () => true, message: 'never' }] },
      repeated: { validate: [{ validator: 'equals', arguments: ['a'], message: 'differs' } as const] },
    };
    const callback = vi.fn();
    expect(validate(rules, { repeated: 'b', name: '', words: '' }, callback)).toBe(false);
    expect(callback).toHaveBeenCalledTimes(1);
    const [valid, result] = callback.mock.calls[0] ?? [];
    expect(valid).toBe(false);
    expect(Object.entries(result.messages)).toEqual([
      ['words', ['empty', 'not twelve']],
      ['repeated', ['differs']],
    ]);

    expect(validate(rules, { repeated: 'a', name: '', words: Array(12).fill('a').join(' ') }, callback)).toBe(
      true,
    );
    expect(callback).toHaveBeenLastCalledWith(true, { valid: true, messages: {} });
  });

  it.each<[string | undefined, unknown[], boolean]>([
    ['', [1], false],
    [undefined, [1], false],
    ['x', [1], true],
    ['x'.repeat(42), [0, 42], true],
    ['x'.repeat(43), [0, 42], false],
    ['🦊'.repeat(12), [1, 12], true],
  ])('isLength of %s within %s is %s', (text, bounds, passes) => {
    const rule = { validator: 'isLength', arguments: bounds, message: '' } as const;
    expect(validate({ text: { validate: [rule] } }, { text })).toBe(passes);
  });
});

describe('Password strength', () => {
  it.each([
    ['', 0],
    ['aaaaaaaaaaaa', 0],
    ['Password', 0],
    ['12345678', 0],
    ['qwerty2024', 1],
    ['v9#Lq2!mTz8w', 4],
    ['correct horse battery', 4],
  ])('gives "%s" the score %i', async (password, score) => {
    expect(await Form.getPasswordStrength(password)).toEqual({ score });
  });

  it('names the score and stays quick with a long text', async () => {
    render(FormPasswordStrengthChecker('v9#Lq2!mTz8w'.repeat(500), (key) => key));
    expect(await screen.findByText('password_great')).toBeTruthy();
  });
});

describe('Inputs', () => {
  it('hand their props and references to the field, which has a name', async () => {
    const field = createRef<TextInput>();
    const handleSubmit = vi.fn();
    const { rerender } = render(
      <FormInput ref={field} placeholder="Address" onSubmitEditing={handleSubmit} prompt={{ text: 'No' }} />,
    );
    expect(screen.getByRole('textbox', { name: 'Address' })).toBe(field.current);
    expect(screen.queryByText('No')).toBeNull();
    await userEvent.type(screen.getByRole('textbox'), '0x{Enter}');
    expect(handleSubmit).toHaveBeenCalledTimes(1);

    rerender(<NewFormInput ref={field} label="Name" maxLength={12} prompt="Too long" />);
    const input = screen.getByRole('textbox', { name: 'Name' });
    expect([input, input.getAttribute('maxlength')]).toEqual([field.current, '12']);
    expect(screen.getByText('Too long')).toBeTruthy();
  });

  it('lets a text area grow with its text, never below its least height', () => {
    let textHeight = 100;
    vi.spyOn(HTMLElement.prototype, 'scrollHeight', 'get').mockImplementation(() => textHeight);
    const area = createRef<FormTextAreaHandle>();
    // The test's window is wider than any phone.
    const props = { ref: area, autoGrow: true, minHeight: 80, extraHeight: 0 };
    render(<FormTextArea {...props} />);
    const input = screen.getByRole('textbox');
    expect(area.current?.input).toBe(input);
    expect(input.style.height).toBe('100px');
    textHeight = 20;
    fireEvent.change(input, { target: { value: 'less' } });
    expect(input.style.height).toBe('80px');
    vi.restoreAllMocks();
  });

  it('keeps a floating label up while there is text below it', async () => {
    const handle = createRef<FormAnimatedHandle>();
    const calls: unknown[][] = [];
    const note =
      (name: string) =>
      (...args: unknown[]) =>
        calls.push([name, ...args]);
    render(
      <View>
        <FormAnimated ref={handle} placeholder="Name" onFocus={note('focus')} onEndEditing={note('end')} />
        <FormAnimated placeholder="Filled" defaultValue="x" />
      </View>,
    );
    const isUp = (name: string) => screen.getByText(name).style.fontSize === '10px';
    const settle = (isNameUp: boolean) => waitFor(() => expect(isUp('Name')).toBe(isNameUp));
    expect([isUp('Name'), isUp('Filled')]).toEqual([false, true]);

    const input = screen.getByRole('textbox', { name: 'Name' });
    await userEvent.type(input, '  ');
    await settle(true);
    act(() => handle.current?.blur());
    await settle(false);
    await userEvent.type(input, 'Alice');
    await userEvent.tab();
    await settle(true);
    expect(calls).toEqual([['focus'], ['end'], ['focus'], ['end']]);
  });
});

describe('FormCheckbox', () => {
  const isChecked = () => screen.getByRole('checkbox').getAttribute('aria-checked');

  it('follows its owner, tells the opposite on each press, and obeys the keyboard', async () => {
    const handleChange = vi.fn();
    const { rerender } = render(<FormCheckbox checked={false} onChange={handleChange} />);
    await userEvent.click(screen.getByRole('checkbox'));
    expect(handleChange.mock.calls).toEqual([[{ target: { checked: true } }]]);
    expect(isChecked()).toBe('false');
    rerender(<FormCheckbox checked onChange={handleChange} />);
    expect(isChecked()).toBe('true');
    rerender(<FormCheckbox checked disabled onChange={handleChange} />);
    fireEvent.click(screen.getByRole('checkbox'));
    fireEvent.keyDown(screen.getByRole('checkbox'), { key: ' ' });
    expect(handleChange).toHaveBeenCalledTimes(1);
  });

  it('keeps its own state without an owner', async () => {
    const handleChange = vi.fn();
    render(<FormCheckbox onChange={handleChange} />);
    await userEvent.tab();
    await userEvent.keyboard(' ');
    expect(isChecked()).toBe('true');
    await userEvent.keyboard(' ');
    expect(handleChange.mock.calls.map(([{ target }]) => target.checked)).toEqual([true, false]);
  });
});
