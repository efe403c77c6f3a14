const loadedAt = Date.now();

/** Milliseconds from the load of this module to each named point of the start. */
export const marks: Record<string, number> = {};

export const lastDiff = 0;

export function mark(name: string, _earlier?: string): void {
  marks[name] = Date.now() - loadedAt;
}

/** Stands at the points of the start that are worth measuring; a developer's build may print them here. */
export function markDiff(_point: string): void {}
