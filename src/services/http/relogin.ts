/** Repeats a refused call once the user has signed in again, or rejects. */
export type Relogin = (replay: () => unknown, startedAt: number, request: string) => Promise<void>;

let relogin: Relogin = async () => {
  throw new Error('Unauthorized');
};

/** The login needs the client itself, so start-up hands it in. */
export function setRelogin(next: Relogin): void {
  relogin = next;
}

export const repeatAfterLogin: Relogin = (...call) => relogin(...call);
