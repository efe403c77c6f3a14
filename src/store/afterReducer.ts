type Work = () => void;

let requested: Work[] = [];

/** Lets a reducer start work: it runs right after the reducer, inside the same `dispatch` call. */
export const runAfterReducer = (work: Work) => {
  requested.push(work);
};

export const takeRequestedWork = () => {
  const work = requested;
  requested = [];
  return work;
};
