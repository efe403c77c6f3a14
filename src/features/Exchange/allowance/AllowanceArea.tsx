/*
 * Ties one allowance watcher to the life of a React component: effects start it and tell it when
 * the subject, the exemption or the visibility changes, and its handle goes out through the ref.
 */
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import {
  type AllowanceAreaHandle,
  type AllowanceSubject,
  getSubjectKey,
  isApprovable,
  watchAllowance,
} from './allowanceWatcher';

export interface AllowanceAreaProps extends AllowanceSubject {
  ref?: Ref<AllowanceAreaHandle>;
  screenIsVisible?: boolean;
}

/** Watches how much of the sold token the exchange may take; draws nothing. */
export function AllowanceArea(props: AllowanceAreaProps) {
  const { ref, token, wallet, network, screenIsVisible } = props;
  // The watcher outlives single renders, so it reads the props through this ref; a captured copy
  // would stay at the first render's values.
  const latest = useRef(props);
  latest.current = props;
  const [watcher] = useState(() => watchAllowance(() => latest.current));
  useImperativeHandle(ref, () => watcher.handle, [watcher]);
  useEffect(() => watcher.start(), [watcher]);

  const isExempt = useSelector(() => !isApprovable(token, wallet, network.chainId));
  const isHidden = screenIsVisible === false;
  const subject = getSubjectKey(props);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another subject is read anew
  useEffect(() => watcher.follow({ isExempt, isHidden }), [watcher, subject, isExempt, isHidden]);
  return null;
}
