import axios, { type AxiosRequestConfig } from 'axios';
import { ApiError, toApiError } from './apiError';

/** Every body sent, for tests that look at what leaves the app. */
export const sentBodies: unknown[] = [];

const headers = {
  'Content-Type': 'application/json',
  'x-client-version': 'test',
  'x-device-token': 'test',
  'x-app-id': 'test',
};

async function send<Answer>(request: AxiosRequestConfig): Promise<Answer> {
  if (request.data) sentBodies.push(request.data);
  const { data } = await axios.request<Answer>({ headers, ...request }).catch((failure) => {
    throw toApiError(failure);
  });
  if (!data) throw new ApiError('null response');
  return data;
}

/** Stands in tests for the app's request client, which needs a whole app around it. */
export const get = <Answer>(url: string, params?: object) => send<Answer>({ url, params });
export const post = <Answer>(url: string, data: unknown) => send<Answer>({ method: 'post', url, data });
export const jsonrpc = {
  async get<Result>(url: string, method: string, params?: unknown): Promise<Result> {
    const answer = await post<{ result: Result; error?: object }>(url, { id: 1, method, params });
    if (answer.error) throw toApiError(answer.error);
    return answer.result;
  },
};
