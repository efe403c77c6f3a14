/*
 * Builds a modal dialog element by hand and resolves it through trackAlert, whose close function
 * is shared by the buttons and by dismiss. Escape, the back button and a click outside all lead to
 * dismiss, which acts only if the dialog may be left. The element's removal, the back listener and
 * the return of focus are handled together in the callback given to trackAlert.
 */
import type { AlertButton, ShowDialog } from './alertTypes';
import { addBackListener } from './backButton';
import { findNo, trackAlert } from './openAlerts';
import { WEB_FONT } from './webFont';

const TEXT = 'margin:0;white-space:pre-wrap;overflow-wrap:anywhere;text-align:center;';

function textBlock(id: string, text: string, style: string): HTMLElement {
  const block = document.createElement('p');
  block.id = id;
  // Set as text, so markup in a title or message is shown literally.
  block.textContent = text;
  block.style.cssText = TEXT + style;
  return block;
}

function buttonFor({ text = 'OK', style }: AlertButton): HTMLButtonElement {
  const button = document.createElement('button');
  button.type = 'button';
  button.textContent = text;
  const color = style === 'destructive' ? '#d9363e' : '#0a6cdb';
  const weight = style === 'cancel' ? 400 : 600;
  button.style.cssText =
    `flex:1 1 0;min-height:44px;padding:8px 12px;border:0;border-radius:10px;background:#f2f5f8;` +
    `color:${color};font:${weight} 16px ${WEB_FONT};cursor:pointer`;
  return button;
}

/**
 * Keeps element ids distinct when several dialogs are open, since the aria attributes refer to
 * them.
 */
let dialogCount = 0;

/** The system's alert dialog. One button press or one dismissal ends it. */
export const alert: ShowDialog = (title, message, buttons = [{ text: 'OK' }], options = {}) => {
  const id = `alert-${++dialogCount}`;
  const dialog = document.createElement('dialog');
  dialog.setAttribute('role', 'alertdialog');
  dialog.setAttribute('aria-modal', 'true');
  dialog.style.cssText =
    'box-sizing:border-box;width:min(300px,calc(100vw - 48px));max-height:80vh;padding:20px 16px 16px;border:0;' +
    'border-radius:16px;background:#fff;color:#1b1e24;box-shadow:0 12px 40px rgba(0,0,0,.25)';

  if (title) {
    dialog.append(textBlock(`${id}-title`, title, `font:600 17px/1.4 ${WEB_FONT}`));
    dialog.setAttribute('aria-labelledby', `${id}-title`);
  }
  if (message) {
    const margin = title ? 'margin-top:8px;' : '';
    dialog.append(textBlock(`${id}-text`, message, `${margin}font:14px/1.5 ${WEB_FONT}`));
    // Without a title the message becomes the dialog's name instead of its description.
    dialog.setAttribute(title ? 'aria-describedby' : 'aria-labelledby', `${id}-text`);
  }

  // Has to be read before show() moves the focus into the dialog.
  const previousFocus = document.activeElement;
  const { answer: close, cancel } = trackAlert(buttons, options, () => {
    removeBackListener();
    dialog.remove();
    if (previousFocus instanceof HTMLElement) previousFocus.focus();
  });

  const no = findNo(buttons);
  const dismiss = () => {
    // onDismiss takes precedence over the handler of the "no" button; if neither way out exists,
    // the dialog stays.
    if (options.cancelable || no) close(options.onDismiss ?? no?.onPress);
  };
  const removeBackListener = addBackListener(() => {
    dismiss();
    // True even when the dialog stays open, so the press doesn't go on to older listeners or leave
    // the app.
    return true;
  });

  const row = document.createElement('div');
  row.style.cssText = `display:flex;flex-direction:${buttons.length > 2 ? 'column' : 'row'};gap:10px;margin-top:20px`;
  for (const button of buttons) {
    const element = buttonFor(button);
    element.addEventListener('click', () => close(button.onPress));
    row.append(element);
  }
  dialog.append(row);

  dialog.addEventListener('cancel', (event) => {
    // Keeps the browser from closing the element itself, so that closing goes through trackAlert.
    event.preventDefault();
    dismiss();
  });
  dialog.addEventListener('click', (event) => {
    // A click on a text or button has that element as its target, while one on the backdrop has
    // the dialog.
    if (event.target === dialog) dismiss();
  });

  const show = () => {
    if (dialog.showModal) dialog.showModal();
    else dialog.setAttribute('open', '');
    // The row's children follow the order of buttons: with Later (cancel) and Delete, index 0 is
    // focused, so Enter doesn't delete.
    const first = no ? row.children[buttons.indexOf(no)] : row.lastElementChild;
    (first as HTMLElement | null)?.focus();
  };
  // A second press of Escape closes any dialog, whatever its page wants.
  dialog.addEventListener('close', () => {
    // A settled dialog has left the document and stays closed; one still attached is shown again.
    if (dialog.isConnected) show();
  });
  document.body.append(dialog);
  // Must follow the append, because showModal throws on an element outside the document.
  show();
  return cancel;
};
