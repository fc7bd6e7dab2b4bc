const LIFETIME_MS = 300_000;

interface EventSource<Event> {
  subscribe(listener: (event: Event) => void): unknown;
}

export interface ReadCache<Value, Event> {
  /** The value, if it is held and at most five minutes old. */
  peek(key: string, now?: number): Value | undefined;
  /** The held value, or the one read that all callers share. From then on the source's events drop entries. */
  load(events: EventSource<Event>, loader: () => Promise<Value>, key: string): Promise<Value>;
  /**
   * Like `load`, but never answers from a held value. `limit` is how many items are asked for: a read under
   * way that asks for fewer isn't shared.
   */
  reload(
    events: EventSource<Event>,
    loader: () => Promise<Value>,
    key: string,
    limit?: number,
  ): Promise<Value>;
  store(key: string, value: Value): void;
  /** Forgets the held value; a read under way goes on. */
  drop(key: string): void;
  /** Forgets every value and every read under way, and goes on listening. */
  reset(): void;
}

interface ReadCacheOptions<Event> {
  /** The keys whose values the event outdates. */
  outdatedBy(event: Event): readonly string[] | "all";
  maxEntries?: number;
  clock?: () => number;
}

/** Holds the answers to small reads, of which null is not worth holding. */
export function createReadCache<Value, Event>({
  outdatedBy,
  maxEntries = 64,
  clock = () => Date.now(),
}: ReadCacheOptions<Event>): ReadCache<Value, Event> {
  // In the order of storing, so that the first entry is the one to evict.
  const entries = new Map<string, { value: Value; at: number }>();
  const inFlight = new Map<string, { read: Promise<Value>; limit: number }>();
  const sources = new WeakSet<EventSource<Event>>();

  function reset(): void {
    entries.clear();
    inFlight.clear();
  }

  function listenTo(events: EventSource<Event>): void {
    if (sources.has(events)) return;
    sources.add(events);
    events.subscribe((event) => {
      const keys = outdatedBy(event);
      if (keys === "all") return reset();
      for (const key of keys) {
        entries.delete(key);
        inFlight.delete(key);
      }
    });
  }

  function peek(key: string, now = clock()): Value | undefined {
    const entry = entries.get(key);
    if (entry && now - entry.at <= LIFETIME_MS) return entry.value;
    entries.delete(key);
    return undefined;
  }

  function store(key: string, value: Value): void {
    entries.set(key, { value, at: clock() });
    for (const oldest of entries.keys()) {
      if (entries.size <= maxEntries) break;
      entries.delete(oldest);
    }
  }

  function startRead(loader: () => Promise<Value>, key: string, limit: number): Promise<Value> {
    // A read that was dropped on its way still answers its callers, but what it found may be old.
    const finish = () => inFlight.get(key)?.read === read && inFlight.delete(key);
    const read: Promise<Value> = loader().then(
      (value) => {
        if (finish() && value !== null) store(key, value);
        return value;
      },
      (error: unknown) => {
        finish();
        throw error;
      },
    );
    inFlight.set(key, { read, limit });
    return read;
  }

  function reload(events: EventSource<Event>, loader: () => Promise<Value>, key: string, limit = 0) {
    listenTo(events);
    const running = inFlight.get(key);
    return running && running.limit >= limit ? running.read : startRead(loader, key, limit);
  }

  return {
    peek,
    load(events, loader, key) {
      listenTo(events);
      const held = peek(key);
      return held === undefined ? reload(events, loader, key) : Promise.resolve(held);
    },
    reload,
    store,
    drop: (key) => void entries.delete(key),
    reset,
  };
}
