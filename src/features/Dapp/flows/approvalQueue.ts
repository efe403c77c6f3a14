/** A page that waits to see the user's address. */
export interface Approval {
  host: string;
  /** Asks the user where needed; fails when the page may not see it. */
  decide: () => Promise<unknown>;
  resolve: (accounts: unknown) => void;
  reject: (error: Error) => void;
}

// One for the whole app: the user is asked one question at a time, in the order of the requests.

let current: Approval | undefined;
let waiting: Approval[] = [];

const refuse = ({ reject }: Approval) => reject(new Error('user_canceled'));

function start(approval: Approval): void {
  current = approval;
  const goOn = () => {
    if (current !== approval) return;
    current = undefined;
    const next = waiting.shift();
    if (next) start(next);
  };
  approval.decide().then(approval.resolve, approval.reject).finally(goOn);
}

export function addApproval(approval: Approval): void {
  if (current) waiting.push(approval);
  else start(approval);
}

export function refuseWaiting(host: string): void {
  const refused = waiting.filter((approval) => approval.host === host);
  waiting = waiting.filter((approval) => approval.host !== host);
  refused.forEach(refuse);
}

export function refuseAll(): void {
  const refused = [...(current ? [current] : []), ...waiting];
  current = undefined;
  waiting = [];
  refused.forEach(refuse);
}
