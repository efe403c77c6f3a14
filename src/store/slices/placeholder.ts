import { makeReducer } from '@/store/slices/makeReducer';
import type { PlaceholderState } from '@/store/state';

/** An empty slice that stored data and older code still name. */
export const placeholderReducer = makeReducer<PlaceholderState>({}, {});
