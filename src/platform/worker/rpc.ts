import { noteFailedCall } from "../failures";

/**
 * Calls between the page and a worker. Notices and answers share one port, so a
 * notice that a command sends arrives before the command's promise resolves.
 */

export interface RpcPort {
  postMessage(message: unknown): void;
  addEventListener(type: "message", listener: (event: MessageEvent) => void): void;
}

/** A cloned error would arrive named "Error" and without its fields, so it crosses as this record. */
interface PackedError {
  name: string;
  message: string;
  fields: Record<string, unknown>;
  cause?: PackedError;
}

/** Error classes by their `name`. */
export type ErrorKinds = Readonly<Record<string, unknown>>;

interface Call {
  id: number;
  path: readonly string[];
  args: unknown[];
}

type Reply =
  { id: number; value: unknown } | { id: number; error: PackedError } | { notice: string; payload: unknown };

function packError(error: unknown): PackedError {
  if (!(error instanceof Error)) return { name: "Error", message: String(error), fields: {} };
  const fields = Object.entries(error).filter(
    ([key, value]) => key !== "cause" && typeof value !== "function",
  );
  return {
    name: error.name,
    message: error.message,
    fields: Object.fromEntries(fields),
    ...(error.cause === undefined ? {} : { cause: packError(error.cause) }),
  };
}

/** Rebuilds an error as its own class where `kinds` has it, so that `instanceof` works on this side too. */
function unpackError({ name, message, fields, cause }: PackedError, kinds: ErrorKinds): Error {
  const kind = Object.hasOwn(kinds, name) ? kinds[name] : undefined;
  const error = new Error(message, cause && { cause: unpackError(cause, kinds) });
  if (typeof kind === "function" && kind.prototype instanceof Error)
    Object.setPrototypeOf(error, kind.prototype);
  for (const [key, value] of Object.entries({ ...fields, name })) {
    Object.defineProperty(error, key, { value, enumerable: true, writable: true, configurable: true });
  }
  return error;
}

export function memberAt(root: unknown, path: readonly string[]): (...args: unknown[]) => unknown {
  let member = root;
  for (const key of path) member = (member as Record<string, unknown> | undefined)?.[key];
  if (typeof member !== "function") throw new Error(`the worker doesn't offer ${path.join(".")}`);
  return member as (...args: unknown[]) => unknown;
}

/** The worker's side: answers calls with the members of `services`. */
export function serveCalls(port: RpcPort, services: object): void {
  port.addEventListener("message", async ({ data }) => {
    const { id, path, args } = data as Call;
    try {
      port.postMessage({ id, value: await memberAt(services, path)(...args) } satisfies Reply);
    } catch (error) {
      port.postMessage({ id, error: packError(error) } satisfies Reply);
    }
  });
}

export function sendNotice(port: RpcPort, notice: string, payload: unknown): void {
  port.postMessage({ notice, payload } satisfies Reply);
}

export interface Caller {
  /** `kinds` are the errors that the caller expects; any other is recorded as well as thrown. */
  call<Answer>(path: readonly string[], args?: unknown[], kinds?: ErrorKinds): Promise<Answer>;
  /** Runs the task before each call is posted, so that a call which the task makes is served first. */
  beforeEachCall(task: () => void): void;
  /** Sets the one listener of a kind of notice. */
  onNotice<Payload>(notice: string, listener: (payload: Payload) => void): void;
  /** Fails every waiting and every later call with this error. */
  end(error: Error): void;
}

/** The page's side. */
export function createCaller(port: RpcPort): Caller {
  const waiting = new Map<
    number,
    { path: readonly string[]; resolve(value: never): void; reject(error: Error): void; kinds: ErrorKinds }
  >();
  const listeners = new Map<string, (payload: never) => void>();
  let prepareCall = () => {};
  let lastId = 0;
  let endedWith: Error | null = null;

  port.addEventListener("message", ({ data }) => {
    const reply = data as Reply;
    if ("notice" in reply) return listeners.get(reply.notice)?.(reply.payload as never);
    const call = waiting.get(reply.id);
    waiting.delete(reply.id);
    if (!call) return;
    if (!("error" in reply)) return call.resolve(reply.value as never);
    const error = unpackError(reply.error, call.kinds);
    if (!Object.hasOwn(call.kinds, error.name)) noteFailedCall(call.path, error);
    call.reject(error);
  });

  return {
    call: (path, args = [], kinds = {}) =>
      new Promise((resolve, reject) => {
        if (endedWith) throw endedWith;
        prepareCall();
        const id = ++lastId;
        port.postMessage({ id, path, args } satisfies Call);
        waiting.set(id, { path, resolve, reject, kinds });
      }),
    beforeEachCall(task) {
      prepareCall = task;
    },
    onNotice: (notice, listener) => void listeners.set(notice, listener),
    end(error) {
      endedWith ??= error;
      for (const call of waiting.values()) call.reject(error);
      waiting.clear();
    },
  };
}
