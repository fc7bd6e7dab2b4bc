/** One picker import at a time, of media or of documents. */
let released: Promise<void> | null = null;

async function hold<Result>(work: () => Promise<Result>): Promise<Result> {
  let wake = () => {};
  released = new Promise((resolve) => {
    wake = resolve;
  });
  try {
    return await work();
  } finally {
    released = null;
    wake();
  }
}

/** Never waits, and starts the work within the call: a picker opens only inside the tap. */
export async function withSystemImportLock<Result>(
  busy: Result,
  work: () => Promise<Result>,
): Promise<Result> {
  return released ? busy : hold(work);
}

export async function withSystemImportRecovery<Result>(work: () => Promise<Result>): Promise<Result> {
  while (released) await released;
  return hold(work);
}
