/*
 * Holds two lists, both empty at first; each update puts its payload in place of one list and
 * leaves the other as it was.
 */
import { makeReducer } from '@/app/store/slices/makeReducer';
import type { HelpCenterState } from '@/app/store/state';

export const helpCenterReducer = makeReducer<HelpCenterState>(
  { categoryList: [], hotQuestionList: [] },
  {
    UPDATE_CATEGORYLIST: (state, { payload }: { payload: unknown[] }) => ({
      ...state,
      categoryList: payload,
    }),
    UPDATE_HOTQUESTIONLIST: (state, { payload }: { payload: unknown[] }) => ({
      ...state,
      hotQuestionList: payload,
    }),
  },
);
