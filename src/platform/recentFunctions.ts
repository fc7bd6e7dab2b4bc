/**
 * Adds functions that the PDF library uses and browsers of 2023 lack. Import it before the library, on the
 * page and in its worker.
 */

function supply(owner: object, name: string, value: unknown): void {
  if (!(name in owner)) Object.defineProperty(owner, name, { value, writable: true, configurable: true });
}

function withResolvers<T>() {
  let resolve: unknown;
  let reject: unknown;
  const promise = new Promise<T>((...both) => {
    [resolve, reject] = both;
  });
  return { promise, resolve, reject };
}

function anyOf(signals: Iterable<AbortSignal>): AbortSignal {
  const either = new AbortController();
  for (const signal of signals) {
    const abort = () => either.abort(signal.reason);
    if (signal.aborted) abort();
    else signal.addEventListener("abort", abort, { signal: either.signal });
  }
  return either.signal;
}

/** Only ever shortens. */
function transferToFixedLength(this: ArrayBuffer, length = this.byteLength): ArrayBuffer {
  return structuredClone(this, { transfer: [this] }).slice(0, length);
}

async function bytes(this: Response): Promise<Uint8Array> {
  return new Uint8Array(await this.arrayBuffer());
}

supply(Promise, "withResolvers", withResolvers);
supply(AbortSignal, "any", anyOf);
supply(ArrayBuffer.prototype, "transferToFixedLength", transferToFixedLength);
supply(Response.prototype, "bytes", bytes);
