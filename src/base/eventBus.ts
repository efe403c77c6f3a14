import EventEmitter from 'eventemitter3';

/** What listeners get, by event. Each owner adds its own. */
// biome-ignore lint/suspicious/noEmptyInterface: see above
export interface AppEvents {}

/** The event bus for names that only the running app knows: the key of a route, and what a page calls for. */
export const openEventBus = new EventEmitter();

/** The one in-process event bus; event names have the form area "/" event. */
export const eventBus = openEventBus as unknown as EventEmitter<AppEvents>;
export const appEventBus = eventBus;
