import EventEmitter from 'eventemitter3';

/** The one in-process event bus; event names have the form area "/" event. */
export const eventBus = new EventEmitter();
export const appEventBus = eventBus;
