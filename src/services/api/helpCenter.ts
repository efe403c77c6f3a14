/*
 * Fetches help centre categories, questions and articles from the Rails host, each list taken out
 * of the record that wraps it.
 */
import { jsonrpc } from '@/services/http/client';
import { getRailsHost } from '@/services/http/hosts';

export interface QuestionCategory {
  rawId: number;
  name: string;
  rank: number;
  sections: { rawId: number; rawCategoryId: number; name: string }[];
}

export interface HotQuestion {
  id: number;
  title: string;
  rank: number;
  rawCategoryId: number;
  rawSectionId: number;
}

export interface RecommendArticle {
  [field: string]: unknown;
}

/**
 * Wraps the params in an array and returns the named member of the answer. A null answer, a
 * missing member and a null member all give an empty list.
 */
async function getMember<T>(member: string, method: string, params: unknown): Promise<T[]> {
  const answer = await jsonrpc.get<Record<string, T[] | null> | null>(getRailsHost(), method, [params]);
  return answer?.[member] ?? [];
}

export const helpCenterApi = {
  getQuestionTypes: () =>
    getMember<QuestionCategory>('categories', 'helpCenter.getQuestionTypes', { label: '2.0' }),
  getHotQuestionList: () => getMember<HotQuestion>('questions', 'helpCenter.getHotQuestions', { page: 1 }),
  getRecommendArticleList: (query: unknown) =>
    getMember<RecommendArticle>('articles', 'helpCenter.getRecommendArticles', query),
};
