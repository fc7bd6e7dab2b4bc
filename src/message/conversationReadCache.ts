import type { DomainEvent, DomainEventBus } from "@/domain";

const LIFETIME_MS = 300_000;
const MAX_ENTRIES = 64;

export interface ConversationReadCache<Value> {
  /** The value, if it is held and at most five minutes old. */
  peek(conversationId: string, now?: number): Value | undefined;
  /** The held value, or the one read that all callers share. From then on the bus's events drop entries. */
  load(events: DomainEventBus, loader: () => Promise<Value>, conversationId: string): Promise<Value>;
  /** Like `load`, but never answers from a held value. */
  reload(events: DomainEventBus, loader: () => Promise<Value>, conversationId: string): Promise<Value>;
  /** Forgets the held value; a read under way goes on. */
  drop(conversationId: string): void;
  /** Forgets every value and every read under way, and goes on listening. */
  reset(): void;
}

/** Holds one small read for each conversation. `dropRule` names the conversations that an event outdates. */
export function createConversationReadCache<Value>(
  dropRule: (event: DomainEvent) => readonly string[],
  clock: () => number = () => Date.now(),
): ConversationReadCache<Value> {
  // In the order of storing, so that the first entry is the one to evict.
  const entries = new Map<string, { value: Value; at: number }>();
  const inFlight = new Map<string, Promise<Value>>();
  const heardBuses = new WeakSet<DomainEventBus>();

  function listenTo(events: DomainEventBus): void {
    if (heardBuses.has(events)) return;
    heardBuses.add(events);
    events.subscribe((event) => {
      for (const conversationId of dropRule(event)) {
        entries.delete(conversationId);
        inFlight.delete(conversationId);
      }
    });
  }

  function peek(conversationId: string, now = clock()): Value | undefined {
    const entry = entries.get(conversationId);
    if (entry && now - entry.at <= LIFETIME_MS) return entry.value ?? undefined;
    entries.delete(conversationId);
    return undefined;
  }

  function store(conversationId: string, value: Value): void {
    entries.set(conversationId, { value, at: clock() });
    for (const oldest of entries.keys()) {
      if (entries.size <= MAX_ENTRIES) break;
      entries.delete(oldest);
    }
  }

  function startRead(loader: () => Promise<Value>, conversationId: string): Promise<Value> {
    // A read that was dropped on its way still answers its callers, but what it found may be old.
    const finish = () => inFlight.get(conversationId) === read && inFlight.delete(conversationId);
    const read: Promise<Value> = loader().then(
      (value) => {
        if (finish() && value !== null) store(conversationId, value);
        return value;
      },
      (error: unknown) => {
        finish();
        throw error;
      },
    );
    inFlight.set(conversationId, read);
    return read;
  }

  function reload(events: DomainEventBus, loader: () => Promise<Value>, conversationId: string) {
    listenTo(events);
    return inFlight.get(conversationId) ?? startRead(loader, conversationId);
  }

  return {
    peek,
    load(events, loader, conversationId) {
      listenTo(events);
      const held = peek(conversationId);
      return held === undefined ? reload(events, loader, conversationId) : Promise.resolve(held);
    },
    reload,
    drop(conversationId) {
      entries.delete(conversationId);
    },
    reset() {
      entries.clear();
      inFlight.clear();
    },
  };
}
