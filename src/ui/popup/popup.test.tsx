import { fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { Keyboard } from 'react-native';
import { describe, expect, it, vi } from 'vitest';
import { Image } from '@/ui/icon/Image';
import { icon } from '@/ui/style';
import { PopupHeader } from './PopupHeader';
import { SearchInput } from './SearchInput';

describe('PopupHeader', () => {
  it('keeps both sides free of buttons when they are not given', () => {
    render(<PopupHeader header={{ title: 'Title' }} />);
    expect(screen.getByRole('heading', { name: 'Title' }).parentElement?.children).toHaveLength(3);
    expect(screen.queryByRole('button')).toBeNull();
  });

  it('runs the actions of its sides and names their icons', () => {
    const handleDone = vi.fn();
    const left = { content: <Image source={icon.close} /> };
    render(<PopupHeader header={{ left, right: { content: 'Done', action: handleDone } }} />);
    expect(screen.getByTestId('popupHeader-left').getAttribute('aria-label')).toContain('close');
    fireEvent.click(screen.getByTestId('popupHeader-left'));
    fireEvent.click(screen.getByRole('button', { name: 'Done' }));
    expect(handleDone).toHaveBeenCalledTimes(1);
  });

  it('holds a search field alone', () => {
    render(
      <PopupHeader
        header={{ title: 'Title', left: { content: 'x' }, searchInput: { placeholder: 'Find' } }}
      />,
    );
    expect(screen.getByRole('textbox', { name: 'Find' })).toBeTruthy();
    expect([screen.queryByText('Title'), screen.queryByText('x')]).toEqual([null, null]);
  });
});

describe('SearchInput', () => {
  it("searches for its owner's text, after closing the keyboard when asked to", async () => {
    const order: unknown[] = [];
    vi.spyOn(Keyboard, 'dismiss').mockImplementation(() => void order.push('dismiss'));
    const search = (text?: string) => order.push(text);
    const { rerender } = render(<SearchInput value="eth" onSearch={search} cancelText="" />);
    await userEvent.type(screen.getByRole('textbox'), '{Enter}');
    rerender(<SearchInput value="btc" onSearch={search} keyboardShouldPersist={false} />);
    await userEvent.type(screen.getByRole('textbox'), '{Enter}');
    expect(order).toEqual(['eth', 'dismiss', 'btc']);
    expect(screen.queryByTestId('searchCancel')).toBeNull();
  });

  it('calls back from the cancel word without arguments', () => {
    const handleCancel = vi.fn();
    render(<SearchInput cancelText="Cancel" onCancel={handleCancel} />);
    fireEvent.click(screen.getByTestId('searchCancel'));
    expect(handleCancel.mock.calls).toEqual([[]]);
  });
});
