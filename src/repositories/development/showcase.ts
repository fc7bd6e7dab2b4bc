import { resolveTypedSyntax } from "@/domain";
import { timeOnDay } from "./schedule";
import type { Scribe } from "./scribe";

const MINUTE_MS = 60_000;

/** A short conversation that shows every kind of text and link between messages. */
async function writeTrip(scribe: Scribe, nowMs: number): Promise<string> {
  const on = (days: number, hour: number) => scribe.setTime(timeOnDay(nowMs, days, hour));

  on(-9, 21.2);
  const conversationId = await scribe.begin("Trip?");
  const type = (typed: string, link?: Parameters<Scribe["type"]>[2]) =>
    scribe.type(conversationId, typed, link);
  await type("Five days in Lisbon in April. No museum marathon this time.");
  on(-9, 21.22);
  await type("Just walking, tiles and custard tarts");
  on(-9, 21.23);
  await type("🇵🇹☀️");
  on(-9, 21.5);
  await scribe.conversations.renameConversation(conversationId, "Lisbon in April");

  on(-6, 8.4);
  const plan = await type(
    "# The plan\n- *Thursday:* arrive, get lost in Alfama\n- *Friday:* Belém, _early_\n- *Saturday:* flea market, then the ferry\n- *Sunday:* ~Sintra~ nothing at all",
  );
  await scribe.mark(plan, "pin");
  on(-6, 12.9);
  const train = await type("Night train or fly? The train takes a day longer and I'd actually remember it.");
  on(-6, 18.1);
  const price = await type("Sleeper is €94 if I book this week.", { replyToMessageId: train });
  on(-5, 9.3);
  await type("Booked. Coach 12, lower berth 🎉", { replyToMessageId: price });
  on(-5, 9.35);
  await type("Reference is `QX7-42B`. Timetable: https://example.org/rail/night-trains");

  on(-3, 22.6);
  const first = await type("Why do I remember the trips where things went wrong so much better?");
  on(-3, 22.7);
  const second = await type("Maybe because a plan that works leaves nothing to tell.", {
    continueFromMessageId: first,
  });
  on(-2, 7.8);
  const third = await type(
    "So leave room for it. One fixed thing a day, and the rest decided by whichever street goes downhill.\n\nLast time I spent a whole afternoon queueing for a view, and the thing I still think about is the old man who repaired umbrellas next to the queue. He had a radio, a stool and no customers, and he looked like the only person in the square who was where he wanted to be.",
    { continueFromMessageId: second },
  );
  await scribe.mark(third, "favorite");

  on(-1, 13.1);
  const sourceMessageIds = [
    await type("Pack the grey jumper"),
    await type("Charger, earplugs, small notebook"),
  ];
  on(-1, 13.2);
  const text = "## Packing\n1. Grey jumper\n2. Charger and earplugs\n3. Small notebook";
  await scribe.mergeMessages({ conversationId, sourceMessageIds, text, mode: "collapse" });
  on(-1, 19.5);
  const advice = "Never eat where the menu has photographs.";
  const quote = await type(`> ${advice}\nsays @Inês, who grew up there #food`);
  const start = advice.indexOf("photographs");
  await scribe.markExcerpt({
    messageId: quote,
    start,
    end: start + "photographs".length,
    excerpt: "photographs",
  });
  on(-1, 19.6);
  await type("Budget, roughly:\n```\ntrain   188\nroom    340\nfood    200\ntotal   728\n```");

  scribe.setTime(nowMs - 12 * MINUTE_MS);
  const table = await type("Table for Friday at eight");
  await scribe.editMessage({
    messageId: table,
    ...resolveTypedSyntax("Table for Friday at *half past eight*", []),
  });
  scribe.setTime(nowMs - 2 * MINUTE_MS);
  const label = "The plan";
  const mention = await type(`@${label} still holds. Três semanas!`);
  await scribe.plan.saveMentions(mention, [
    { start: 0, end: label.length + 1, targetMessageId: plan, label },
  ]);

  await scribe.tag(conversationId, "Travel", "accent");
  await scribe.plan.setAvatarColor(conversationId, "marker");
  await scribe.conversations.pinConversation(conversationId);
  return conversationId;
}

/** The showcase first, then one conversation each with a draft, in the archive and in the trash. */
export async function writeShowcase(scribe: Scribe, nowMs: number): Promise<string[]> {
  async function brief(days: number, title: string, text: string): Promise<string> {
    scribe.setTime(timeOnDay(nowMs, days, 17));
    const id = await scribe.begin(title);
    await scribe.type(id, text);
    return id;
  }

  const drafted = await brief(
    -1,
    "Birthday speech",
    "Open with the canoe story, keep it under three minutes.",
  );
  await scribe.drafts.upsertDraft({ conversationId: drafted, text: "She has never once been on time, and" });
  const archived = await brief(-40, "Tax return", "Sent. The receipts are in the blue folder.");
  await scribe.conversations.archiveConversation(archived);
  const trashed = await brief(-4, "Names for the cat", "Biscuit? Admiral? She ignores all of them.");
  await scribe.conversations.softDeleteConversation(trashed);
  return [await writeTrip(scribe, nowMs), drafted, archived, trashed];
}
