/*
 * Writes four fixed conversations through the backdated commands, with times counted back from
 * `nowMs`. `writeTrip` tells one story in which ids of earlier messages serve as targets for
 * replies, continuations, a pin and a mention, so its steps can't be reordered freely.
 * `writeShowcase` adds three brief ones and puts each into its state after the text is written.
 * Commands take their time from the last `setTime`, so the clock must be moved before the step it
 * belongs to.
 */
import { resolveTypedSyntax } from "@/domain";
import type { BackdatedCommands } from "./backdatedCommands";
import { timeOnDay } from "./schedule";

const MINUTE_MS = 60_000;

/** A short conversation that shows every kind of text and link between messages. */
async function writeTrip(commands: BackdatedCommands, nowMs: number): Promise<string> {
  // Hours are decimal: 21.2 is 21:12 and 21.23 is 21:13:48. Later steps need larger values to keep
  // the messages in order.
  const on = (days: number, hour: number) => commands.setTime(timeOnDay(nowMs, days, hour));

  on(-9, 21.2);
  const conversationId = await commands.begin("Trip?");
  const type = (typed: string, link?: Parameters<BackdatedCommands["type"]>[2]) =>
    commands.type(conversationId, typed, link);
  await type("Five days in Lisbon in April. No museum marathon this time.");
  on(-9, 21.22);
  await type("Just walking, tiles and custard tarts");
  on(-9, 21.23);
  await type("🇵🇹☀️");
  on(-9, 21.5);
  await commands.conversations.renameConversation(conversationId, "Lisbon in April");

  on(-6, 8.4);
  const plan = await type(
    "# The plan\n- *Thursday:* arrive, get lost in Alfama\n- *Friday:* Belém, _early_\n- *Saturday:* flea market, then the ferry\n- *Sunday:* ~Sintra~ nothing at all",
  );
  await commands.mark(plan, "pin");
  on(-6, 12.9);
  const train = await type("Night train or fly? The train takes a day longer and I'd actually remember it.");
  on(-6, 18.1);
  // Replies to the question about the train, and the booking below replies to this one, which
  // makes a chain of three.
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
  await commands.mark(third, "favorite");

  on(-1, 13.1);
  // The awaits run one after the other, so the ids stand in the order of typing. The combined
  // message follows six minutes later, at 13:12.
  const sourceMessageIds = [
    await type("Pack the grey jumper"),
    await type("Charger, earplugs, small notebook"),
  ];
  on(-1, 13.2);
  const text = "## Packing\n1. Grey jumper\n2. Charger and earplugs\n3. Small notebook";
  await commands.mergeMessages({ conversationId, sourceMessageIds, text, mode: "collapse" });
  on(-1, 19.5);
  const advice = "Never eat where the menu has photographs.";
  const quote = await type(`> ${advice}\nsays @Inês, who grew up there #food`);
  // Counted in the sentence itself, without the "> " typed before it: the word starts at 29 and
  // ends before 40. Counting in the typed text would give 31.
  const start = advice.indexOf("photographs");
  await commands.markExcerpt({
    messageId: quote,
    start,
    end: start + "photographs".length,
    excerpt: "photographs",
  });
  on(-1, 19.6);
  await type("Budget, roughly:\n```\ntrain   188\nroom    340\nfood    200\ntotal   728\n```");

  // From here on the times hang on `nowMs` and not on an hour of the day. Even just after
  // midnight, twelve minutes ago is later than yesterday's 19:36, so the order holds.
  commands.setTime(nowMs - 12 * MINUTE_MS);
  const table = await type("Table for Friday at eight");
  await commands.editMessage({
    messageId: table,
    ...resolveTypedSyntax("Table for Friday at *half past eight*", []),
  });
  commands.setTime(nowMs - 2 * MINUTE_MS);
  const label = "The plan";
  const mention = await type(`@${label} still holds. Três semanas!`);
  await commands.plan.saveMentions(mention, [
    { start: 0, end: label.length + 1, targetMessageId: plan, label },
  ]);

  await commands.tag(conversationId, "Travel", "accent");
  await commands.plan.setAvatarColor(conversationId, "marker");
  await commands.conversations.pinConversation(conversationId);
  return conversationId;
}

/** The showcase first, then one conversation each with a draft, in the archive and in the trash. */
export async function writeShowcase(commands: BackdatedCommands, nowMs: number): Promise<string[]> {
  // Sets the clock to 17:00 on the given day, so the draft, archive or trash command that follows
  // carries that time as well.
  async function brief(days: number, title: string, text: string): Promise<string> {
    commands.setTime(timeOnDay(nowMs, days, 17));
    const id = await commands.begin(title);
    await commands.type(id, text);
    return id;
  }

  const drafted = await brief(
    -1,
    "Birthday speech",
    "Open with the canoe story, keep it under three minutes.",
  );
  await commands.drafts.upsertDraft({
    conversationId: drafted,
    text: "She has never once been on time, and",
  });
  const archived = await brief(-40, "Tax return", "Sent. The receipts are in the blue folder.");
  await commands.conversations.archiveConversation(archived);
  const trashed = await brief(-4, "Names for the cat", "Biscuit? Admiral? She ignores all of them.");
  await commands.conversations.softDeleteConversation(trashed);
  // The trip is written last but returned first, because `fillNotebook` takes the first id as the
  // showcase conversation. Writing it last also leaves the clock two minutes before `nowMs`.
  return [await writeTrip(commands, nowMs), drafted, archived, trashed];
}
