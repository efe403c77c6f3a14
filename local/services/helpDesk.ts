import { type MakeService, Refusal } from './service';

interface Ticket {
  request?: {
    requester?: { email?: string };
    subject?: string;
    comment?: { body?: string; uploads?: string[] };
  };
}

const refuse = (description: string) =>
  new Refusal(422, { error: 'RecordInvalid', description, details: {} });

/** Takes the requests of users, and first the pictures that belong to them. */
export const helpDesk: MakeService = ({ state: { uploads, tickets } }) => ({
  isPublic: true,
  post(path, body: Ticket | Buffer, query) {
    if (path === '/api/v2/uploads' && Buffer.isBuffer(body)) {
      const token = `upload-${uploads.size + 1}`;
      uploads.set(token, { fileName: query.get('filename') ?? '', bytes: body });
      return { upload: { token } };
    }
    if (path !== '/api/v2/requests' || Buffer.isBuffer(body)) return undefined;
    const { requester, subject, comment } = body.request ?? {};
    if (!requester?.email || !subject || !comment?.body) throw refuse('Record validation errors');
    if (comment.uploads?.some((token) => !uploads.has(token))) throw refuse('Upload token is invalid');
    tickets.push({ ...body.request, id: tickets.length + 1 });
    return { request: { id: tickets.length } };
  },
});
