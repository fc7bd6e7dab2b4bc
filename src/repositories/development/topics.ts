// What the sample notebook is written from. Nothing here may contain a word that prose.ts plants.

export interface Topic {
  /**
   * Used as it stands by the first conversation on the topic; later ones add a colon and one of
   * `TITLE_ENDINGS`.
   */
  title: string;
  /**
   * Spread into the arguments of the tag command, so the order of name and color matters. Topics
   * that share a name, such as the two with "Home", also share the color, so that one tag doesn't
   * ask for two.
   */
  tag: [name: string, color: string];
  /**
   * One line each, with syntax as typed. A long note asks for up to ten different ones, so a topic
   * with fewer would get shorter essays, and with three or fewer an empty second paragraph.
   */
  sentences: string[];
  /**
   * Becomes the heading above a list of `items`, so it has no heading mark of its own.
   */
  listTitle: string;
  /**
   * A list takes three to six of these in shuffled order. Some topics have just five, and a draw
   * of six then gives all five. Bullets and numbers are added when the list is written, so they
   * don't belong here.
   */
  items: string[];
  /**
   * Stands alone on the line after a sentence. The hosts are example domains reserved for
   * documentation, so sample notes don't point at somebody's real site.
   */
  link: string;
}

/**
 * Makes one entry of each line. The pattern takes the indentation and blank lines along with the
 * break, so "a", a blank line and an indented "b" give two entries. An entry can't contain a line
 * break itself, which is why the code samples below are a plain array.
 */
const lines = (text: string) => text.trim().split(/\s*\n\s*/);

/**
 * The order counts: conversation 1 gets the first topic, 2 the second, and 9 the first again.
 * Adding, removing or moving a topic therefore changes titles and tags, and changing the number of
 * sentences or items shifts the random draws, so the same seed no longer gives the same notebook.
 */
export const TOPICS: readonly Topic[] = [
  {
    title: "Garden 🌱",
    tag: ["Home", "marker"],
    sentences: lines(`
      The tomatoes by the wall are a full week ahead of the others.
      Slugs got the basil again.
      Sow the second row of beans *before* the rain comes.
      Mrs. Østergaard says to cut the lavender back hard, but never into old wood.
      The compost is finally warm in the middle 🎉
      If the fig survives this winter it has earned a bigger pot.
      Half the bed is in shade after three, which explains the peppers.
      Ask about the rain barrel at the allotment meeting. #garden
      I keep planting for the garden I wish I had and not for the clay I've got.
      First radishes. Tiny, fierce, gone in a minute.`),
    listTitle: "Seeds to order",
    items: ["chard", "broad beans", "dill", "mâche", "sweet peas", "nasturtium", "leeks"],
    link: "https://example.org/growing/companion-planting",
  },
  {
    title: "Reading notes",
    tag: ["Ideas", "accent"],
    sentences: lines(`
      The narrator only lies when she talks about the house.
      Chapter four could have been a paragraph.
      His point is that a habit is a decision you no longer have to pay for.
      I underlined the same sentence ten years ago, apparently for a different reason.
      _Attention_ is the word she keeps circling without ever using it.
      Lend this one to @Inès when I'm done.
      The translation is stiff, but the ending survives it.
      Fifty pages on the train and I nearly missed my stop 📚
      The footnotes are better than the argument.
      Why do all the letters stop in 1931? #question`),
    listTitle: "Next from the library",
    items: [
      "the one about rivers",
      "Zoë's poet",
      "a history of maps",
      "essays on walking",
      "something short",
    ],
    link: "https://example.com/essays/on-rereading",
  },
  {
    title: "Work log",
    tag: ["Work", "ink"],
    sentences: lines(`
      The import is slow because we open the file once per row.
      Warned @Priya the estimate is three weeks, not two. She wasn't surprised.
      Nobody could say what the meeting was meant to decide.
      \`retryCount\` is never reset, so the second failure looks like the fifth.
      Write the announcement first and see whether the feature still sounds worth it.
      Release moved to ~Tuesday~ Thursday.
      Two customers asked for the same export in different words. #work
      Deleted 400 lines and everything still passes ✅
      I explain things better at the whiteboard, so draw it before writing the proposal.
      *Do not* touch the billing job on a Friday.`),
    listTitle: "Before the review",
    items: [
      "rerun the numbers",
      "one slide on risks",
      "ask Tomás for the logs",
      "book a room",
      "cut the intro",
    ],
    link: "https://example.com/engineering/postmortem-template",
  },
  {
    title: "Recipes",
    tag: ["Home", "marker"],
    sentences: lines(`
      Twice the garlic, half the cream.
      The dough wants 18 hours, and no amount of optimism makes it 6.
      Crème fraîche works if there's no yoghurt.
      Roast the cauliflower at 220 °C until it looks slightly ruined.
      Grandma's soup has no secret, she just salts it three times 🍲
      A spoon of vinegar at the end fixed the lentils completely.
      Serves four, or two if one of them is Jürgen.
      Toast the spices _first_. #cooking
      The jalapeños from the market are much hotter than they look 🌶️
      Freeze the stock in small jars next time.`),
    listTitle: "Shopping",
    items: ["lemons", "chickpeas", "parsley", "rye flour", "feta", "coffee ☕", "eggs", "smoked paprika"],
    link: "https://example.org/recipes/overnight-focaccia",
  },
  {
    title: "Running",
    tag: ["Health", "signal"],
    sentences: lines(`
      8 km along the canal, easy pace, no music.
      Left knee complained on the way down and forgot about it by the bridge.
      The first ten minutes always lie.
      Slept badly and still ran my best 5 km: 24:51 🏃
      Slow days have to be *really* slow or the fast ones don't happen.
      New shoes feel like someone else's feet.
      Fog so thick I heard the rowers before I saw them.
      Sign up for the autumn half before the price goes up. #running
      Skipped. No excuse, just a good sofa.
      Hills with @Noor, who talks the entire way up.`),
    listTitle: "This week",
    items: ["intervals", "long run", "stretching", "swim", "rest, properly", "calf raises"],
    link: "https://example.net/plans/half-marathon-12-weeks",
  },
  {
    title: "The novel",
    tag: ["Ideas", "accent"],
    sentences: lines(`
      What if the lighthouse keeper has been answering the letters himself?
      She wouldn't say that. She would fold the napkin and leave.
      Start with the funeral and explain nothing until page thirty.
      600 words, of which I believe about forty.
      The brother needs to want something besides being right.
      Overheard on the bus: “I'm not angry, I'm just writing it down.”
      The middle sags because nobody can lose anything yet. #draft
      Rename the town. It sounds like a cheese.
      Every scene in the kitchen works, and I should ask myself why ✍️
      Try the storm chapter in the _present tense_.`),
    listTitle: "Loose ends",
    items: ["who has the key", "the second telegram", "Märta's age", "the dog, after the flood", "the title"],
    link: "https://example.org/archive/lighthouse-logbooks",
  },
  {
    title: "Flat renovation",
    tag: ["Money", "graphite"],
    sentences: lines(`
      The hallway is 412 × 118 cm, not counting the odd corner.
      Electrician can come on the 14th, between eight and whenever.
      The green looked calm on the card and looks like a hospital on the wall.
      Second quote: €2,350 including the tiles.
      There are floorboards under the lino! 😮
      Live with the kitchen for a month before deciding anything.
      Keep the receipt for the tap, it already drips. #flat
      *Turn the water off* at the cellar valve, the one upstairs does nothing.
      Sanding took the whole weekend and I can still taste it.
      Shelves above the door would hold all the paperbacks.`),
    listTitle: "Hardware shop",
    items: ["masking tape", "6 mm plugs", "wood filler", "two rollers", "sandpaper, 120", "door stop"],
    link: "https://example.com/guides/oiling-a-wooden-floor",
  },
  {
    title: "Français 🇫🇷",
    tag: ["Learning", "bubble"],
    sentences: lines(`
      _Dépaysement_: the feeling of not being in your own country. We need this word.
      Ordered a coffee and was answered in French. Victory.
      « Ça ne mange pas de pain » means it costs nothing to try.
      I understand the radio until someone gets excited.
      Subjunctive after *bien que*, always.
      Twenty minutes every morning beats three hours on Sunday. #french
      Hélène corrected my “r” and then gave up, kindly.
      Actuellement does not mean actually 🤦
      Dreamt one whole sentence in French, and it had a mistake in it.
      Numbers above seventy are still arithmetic.`),
    listTitle: "Words of the week",
    items: ["flâner", "un écureuil", "la grasse matinée", "bricoler", "chuchoter", "un œuf à la coque"],
    link: "https://example.net/fr/conjugaison/être",
  },
];

/**
 * Thoughts that belong to no topic. They replace a topic's sentences for a whole call, so an essay
 * is made either of these or of its topic, not of both. Twelve entries cover the ten that the
 * longest essay asks for.
 */
export const MUSINGS = lines(`
  Call Dad.
  Most of what worried me in spring has simply not happened.
  Walked home the long way and the problem solved itself near the bakery.
  I say yes quickly and regret it slowly.
  Rain all afternoon. Didn't mind.
  An empty morning is worth more than a free evening.
  The neighbour's child asked whether I had a job or just a laptop.
  Dentist on the 9th at 14:30.
  Good talk with Sam. We should not leave it a year again ❤️
  Tired, but the good kind.
  Ideas arrive in the shower and leave with the towel.
  Less planning, more starting.`);

/**
 * Used in two places: as the whole text of a reply, and as the last line added when a note is
 * edited. The message it answers is picked at random, so an entry must make sense below a recipe
 * as well as below a work note.
 */
export const REPLIES = lines(`
  Done ✔️
  Still true.
  On second thought, no.
  This turned out to matter more than I expected.
  Tried it. Better, not perfect.
  Ask someone who actually knows.
  Note to self: you wrote this last month as well.
  Yes, and sooner is better.`);

/**
 * Openings for a message that continues another. A space and one full sentence follow, so each is
 * a sentence with its own full stop.
 */
export const CONTINUATIONS = [
  "And another thing.",
  "Thinking about it more.",
  "A bit later.",
  "Which leads to this.",
];

/**
 * Must stay on one line, because the quote mark is put before the first line alone; a second line
 * would fall outside the quote.
 */
export const QUOTES = [
  "Well begun is half done.",
  "The best time to plant a tree was twenty years ago.",
  "Measure twice, cut once.",
  "Petit à petit, l'oiseau fait son nid.",
];

/**
 * The escapes are real line breaks. The fences are added around a sample when the note is written,
 * so a sample must not contain a fence itself, which would close the block early.
 */
export const CODE = [
  'for file in *.csv; do\n  wc -l "$file"\ndone',
  "SELECT day, COUNT(*)\nFROM orders\nGROUP BY day\nORDER BY day DESC;",
  '#include <stdio.h>\n\nint main(void) {\n  puts("it works");\n}',
];

/**
 * About three notes in a hundred are one of these and nothing else, unless a planted sentence
 * follows on the same line. Several entries take more than one code point for a single sign, such
 * as the hands with a skin tone, so their length in the string isn't the number of signs seen.
 */
export const EMOJI = ["👍", "☕", "🎉🎉", "😴", "🌧️", "🙌🏽", "🤔", "❤️🌿✨"];

/**
 * Tell apart conversations that share a topic: number 9 becomes "Garden 🌱: ideas" and number 17
 * "Garden 🌱: next year". With twelve endings and eight topics the titles differ up to number 104,
 * and 105 repeats that of 9. A notebook of nine conversations, the default, doesn't use them.
 */
export const TITLE_ENDINGS = lines(`
  ideas
  next year
  questions
  old notes
  weekends
  with Sam
  someday
  what worked
  plans
  odds and ends
  second attempt
  winter`);
