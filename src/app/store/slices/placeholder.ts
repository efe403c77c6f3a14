import { makeReducer } from '@/app/store/slices/makeReducer';
import type { PlaceholderState } from '@/app/store/state';

/** An empty slice that stored data and older code still name. */
export const placeholderReducer = makeReducer<PlaceholderState>({}, {});
