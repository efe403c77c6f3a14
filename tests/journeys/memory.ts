/*
 * Finds out whether given texts, such as a password, are still reachable in the page's memory. A
 * heap snapshot taken through the browser's debugging protocol is walked from its root, and the
 * strings reached are searched. The walk remembers how it came to each node, from which the path
 * in the report is built.
 */
import type { Page } from 'playwright-core';

interface Snapshot {
  snapshot: {
    meta: { node_fields: string[]; edge_fields: string[]; node_types: [string[]]; edge_types: [string[]] };
  };
  nodes: number[];
  edges: number[];
  strings: string[];
}

async function takeSnapshot(page: Page): Promise<Snapshot> {
  const session = await page.context().newCDPSession(page);
  const chunks: string[] = [];
  // The snapshot arrives in pieces while it is being taken, so the listener must be there before
  // the request.
  session.on('HeapProfiler.addHeapSnapshotChunk', ({ chunk }) => void chunks.push(chunk));
  await session.send('HeapProfiler.collectGarbage');
  await session.send('HeapProfiler.takeHeapSnapshot');
  await session.detach();
  return JSON.parse(chunks.join(''));
}

/** Which of the texts the page still holds in its memory, each with what holds it. */
export async function findInMemory(page: Page, texts: string[]): Promise<string[]> {
  const { snapshot, nodes, edges, strings } = await takeSnapshot(page);
  const { node_fields, edge_fields, node_types, edge_types } = snapshot.meta;
  const [nodeSize, edgeSize] = [node_fields.length, edge_fields.length];
  const nameAt = node_fields.indexOf('name');
  const countAt = node_fields.indexOf('edge_count');
  const holders = new Map<number, { from: number; edge: string }>();
  let place = 0;
  // Edges lie in the order of their nodes, without a start of their own. With three numbers to an
  // edge, nodes with 2, 5 and 1 edges start at 0, 6 and 21.
  const starts = new Map<number, number>();
  for (let node = 0; node < nodes.length; node += nodeSize) {
    starts.set(node, place);
    place += (nodes[node + countAt] ?? 0) * edgeSize;
  }
  // Breadth first from the root, without weak references: what is reached is held.
  const queue = [0];
  // The loop also visits what is pushed while it runs, which makes the array a queue.
  for (const from of queue) {
    const start = starts.get(from) ?? 0;
    const end = start + (nodes[from + countAt] ?? 0) * edgeSize;
    for (let edge = start; edge < end; edge += edgeSize) {
      const [type = 0, name = 0, to = 0] = edges.slice(edge, edge + 3);
      const kind = edge_types[0][type];
      // The first holder found is kept, which gives a shortest path. The root gets none, so paths
      // end there.
      if (kind === 'weak' || holders.has(to) || to === 0) continue;
      holders.set(to, {
        from,
        edge: kind === 'element' || kind === 'hidden' ? `[${name}]` : (strings[name] ?? ''),
      });
      queue.push(to);
    }
  }
  const describe = (node: number) => {
    const path: string[] = [];
    // Goes from the nearest holder towards the root, for 40 steps at most.
    for (let step = holders.get(node); step && path.length < 40; step = holders.get(step.from)) {
      path.push(`${strings[nodes[step.from + nameAt] ?? 0]?.slice(0, 40)}.${step.edge.slice(0, 40)}`);
    }
    return path.join(' < ');
  };
  const found: string[] = [];
  for (const node of holders.keys()) {
    // Joined and sliced strings have types of their own that contain this word.
    const type = node_types[0][nodes[node] ?? 0] ?? '';
    const value = strings[nodes[node + nameAt] ?? 0] ?? '';
    const text = type.includes('string') && texts.find((secret) => value.includes(secret));
    if (text) found.push(`${text} in ${describe(node)}`);
  }
  return found;
}
