import { WEB_FONT } from './webFont';

const SHOWN_MS = 2000;

export function showShortToast(text: string): void {
  const toast = document.createElement('div');
  toast.setAttribute('role', 'status');
  toast.textContent = text;
  Object.assign(toast.style, {
    position: 'fixed',
    bottom: '120px',
    left: '50%',
    transform: 'translateX(-50%)',
    width: 'max-content',
    maxWidth: '80%',
    boxSizing: 'border-box',
    padding: '10px 18px',
    borderRadius: '20px',
    background: 'rgba(30, 32, 36, 0.9)',
    color: '#fff',
    font: `14px ${WEB_FONT}`,
    textAlign: 'center',
    pointerEvents: 'none',
    zIndex: '2147483647',
  });
  document.body.append(toast);
  setTimeout(() => toast.remove(), SHOWN_MS);
}
