import type { WebSocket } from 'ws';

/** Carries messages to all who follow a topic, and keeps them for the first one while nobody does. */
export class Mailbox<Message> {
  private readonly followers = new Map<string, Set<WebSocket>>();
  private readonly waiting = new Map<string, Message[]>();

  constructor(private readonly deliver: (socket: WebSocket, topic: string, message: Message) => void) {}

  follow(socket: WebSocket, topic: string): void {
    this.followers.set(topic, (this.followers.get(topic) ?? new Set()).add(socket));
    const messages = this.waiting.get(topic) ?? [];
    this.waiting.delete(topic);
    for (const message of messages) this.deliver(socket, topic, message);
  }

  leave(socket: WebSocket, topic: string): void {
    this.followers.get(topic)?.delete(socket);
  }

  leaveAll(socket: WebSocket): void {
    for (const sockets of this.followers.values()) sockets.delete(socket);
  }

  /** The sender itself gets nothing back. */
  publish(sender: WebSocket, topic: string, message: Message): void {
    const receivers = [...(this.followers.get(topic) ?? [])].filter((socket) => socket !== sender);
    for (const socket of receivers) this.deliver(socket, topic, message);
    if (receivers.length === 0) this.waiting.set(topic, [...(this.waiting.get(topic) ?? []), message]);
  }
}
