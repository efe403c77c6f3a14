/*
 * Stores the help center's categories and hot questions, where each update replaces one list whole
 * and keeps the other.
 */
import { makeReducer, type Payload } from '@/store/slices/makeReducer';
import type { HelpCenterState } from '@/store/state';

export const helpCenterReducer = makeReducer<HelpCenterState>(
  { categoryList: [], hotQuestionList: [] },
  {
    UPDATE_CATEGORYLIST: (state, { payload }: Payload<unknown[]>) => ({
      ...state,
      categoryList: payload,
    }),
    UPDATE_HOTQUESTIONLIST: (state, { payload }: Payload<unknown[]>) => ({
      ...state,
      hotQuestionList: payload,
    }),
  },
);
