import { render, screen } from '@testing-library/react';
import type { ComponentType } from 'react';
import { expect, test, vi } from 'vitest';
import { DAppApproveAddress } from './DAppApproveAddress';

vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: {} }));

test('a page with an endless name leaves room for the answer', () => {
  const Sheet = DAppApproveAddress as unknown as ComponentType<{ route: object }>;
  const params = { logo: 1, name: 'Bank '.repeat(500), host: 'evil.example', onCancel() {}, onComfirm() {} };
  render(<Sheet route={{ params }} />);
  expect(screen.getByText('evil.example')).toBeTruthy();
  expect(screen.getByText(/is_asking/).textContent?.length).toBeLessThan(120);
});
