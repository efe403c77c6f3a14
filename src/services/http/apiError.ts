import { t } from '@/i18n/translate';

/** The one error shape of failed backend calls; its text form is the message alone. */
export class ApiError extends Error {
  override name = 'ApiError';
  code?: number | string;
  data?: unknown;
  /** Of the HTTP answer, where it is no success. */
  status?: number;

  override toString() {
    return this.message;
  }
}

interface Failure {
  message?: unknown;
  code?: number | string;
  data?: unknown;
  response?: { status?: number; data?: unknown };
  request?: { responseText?: unknown };
}

function asText(value: unknown): string {
  if (typeof value === 'string') return value;
  try {
    return JSON.stringify(value) ?? String(value);
  } catch {
    return String(value);
  }
}

export const isHtml = (text: string) => /<html/i.test(text);

/** The platform keeps its own description of a network failure in place of the answer's text. */
function platformText(request: Failure['request']): string | undefined {
  try {
    return typeof request?.responseText === 'string' ? request.responseText : undefined;
  } catch {
    return undefined;
  }
}

function messageOfBody(body: unknown, status: number | undefined, fallback: string): string {
  if (typeof body === 'string') return isHtml(body) ? `${status}: ${t('network_error')}` : body;
  if (Array.isArray(body)) return body.length > 0 ? asText(body[0]?.id ?? body[0]) : fallback;
  if (typeof body !== 'object' || body === null) return fallback;
  const { error } = body as { error?: unknown };
  if (typeof error === 'string' && error) return error;
  const inner = (error as { message?: unknown } | null | undefined)?.message;
  return inner ? asText(inner) : fallback;
}

function messageOf(failure: Failure): string {
  if (!failure.message) return asText(failure);
  const own = asText(failure.message);
  const body = failure.response?.data;
  return body ? messageOfBody(body, failure.response?.status, own) : platformText(failure.request) || own;
}

export function toApiError(failure: unknown): ApiError {
  if (failure instanceof ApiError) return failure;
  if (typeof failure !== 'object' || failure === null) return new ApiError(asText(failure));
  const raw = failure as Failure;
  const error = new ApiError(messageOf(raw));
  if (raw.code !== undefined) error.code = raw.code;
  if (raw.data !== undefined) error.data = raw.data;
  if (raw.response?.status !== undefined) error.status = raw.response.status;
  return error;
}
