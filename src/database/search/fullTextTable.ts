/**
 * SQLite's tokenizer knows Unicode 6.1 and takes every younger character for a letter, so "hello" would
 * not be a word of "hello🤣". These are the symbols, punctuation marks, pictographs and direction marks
 * that it misreads, up to Unicode 17. Stored tables keep the list that they were made with.
 */
const MISREAD_RANGES = `
  58D-58E 61C-61D 7FE-7FF 888 9FD A76 C77 C84 D4F 1B4E-1B4F 1B7D-1B7F 2066-2069 20BA-20C1 218A-218B 23F4-23FF
  2427-2429 2700 2B4D-2B4F 2B5A-2B73 2B76-2BFF 2E3C-2E5D 2FFC-2FFF 31E4-31E5 31EF 32FF A8FC AB5B AB6A-AB6B
  FBC2-FBD2 FD40-FD4F FD90-FD91 FDC8-FDCF FDFE-FDFF 1018C-1018E 1019C 101A0 1056F 10877-10878 10AC8
  10AF0-10AF6 10B99-10B9C 10D6E 10D8E-10D8F 10EAD 10ED0-10ED8 10F55-10F59 10F86-10F89 11174-11175 111CD 111DB
  111DD-111DF 11238-1123D 112A9 113D4-113D5 113D7-113D8 1144B-1144F 1145A-1145B 1145D 114C6 115C1-115D7
  11641-11643 11660-1166C 116B9 1173C-1173F 1183B 11944-11946 119E2 11A3F-11A46 11A9A-11A9C 11A9E-11AA2
  11B00-11B09 11BE1 11C41-11C45 11C70-11C71 11EF7-11EF8 11F43-11F4F 11FD5-11FF1 11FFF 12474 12FF1-12FF2
  16A6E-16A6F 16AF5 16B37-16B3F 16B44-16B45 16D6D-16D6F 16E97-16E9A 16FE2 1BC9C 1BC9F 1CC00-1CCEF 1CCFA-1CCFC
  1CD00-1CEB3 1CEBA-1CED0 1CEE0-1CEF0 1CF50-1CFC3 1D1DE-1D1EA 1D800-1D9FF 1DA37-1DA3A 1DA6D-1DA74 1DA76-1DA83
  1DA85-1DA8B 1E14F 1E2FF 1E5FF 1E95E-1E95F 1ECAC 1ECB0 1ED2E 1F02C-1F02F 1F094-1F09F 1F0AF-1F0B0 1F0BF-1F0C0
  1F0D0 1F0E0-1F0FF 1F10D-1F10F 1F12F 1F16C-1F16F 1F19B-1F1E5 1F203-1F20F 1F23B-1F23F 1F249-1F24F 1F252-1F2FF
  1F321-1F32F 1F336 1F37D-1F37F 1F394-1F39F 1F3C5 1F3CB-1F3DF 1F3F1-1F3FF 1F43F 1F441 1F4F8 1F4FD-1F4FF
  1F53E-1F53F 1F544-1F54F 1F568-1F5FA 1F641-1F644 1F650-1F67F 1F6C6-1F6FF 1F774-1FB92 1FB94-1FBEF 1FBFA
`;

function charactersOf(range: string): string[] {
  const [first = 0, last = first] = range.split("-").map((hex) => Number.parseInt(hex, 16));
  return Array.from({ length: last - first + 1 }, (_, offset) => String.fromCodePoint(first + offset));
}

// Highest first: at every open the tokenizer sorts them by looking for each one's place from the front.
const SEPARATORS = MISREAD_RANGES.trim().split(/\s+/).flatMap(charactersOf).reverse().join("");

export const TOKENIZER = `tokenize = "unicode61 remove_diacritics 2 separators '${SEPARATORS}'"`;

/**
 * Each row has the row id of its `search_documents` row, because finding it by `document_id` would scan
 * the whole table. Whatever renumbers those (VACUUM may) must rebuild the index afterwards.
 * A migration makes the table with this too, so a change here doesn't reach the notebooks that exist.
 */
export const CREATE_FULL_TEXT_TABLE = `
  CREATE VIRTUAL TABLE search_fts USING fts5(
    document_id UNINDEXED, conversation_id UNINDEXED, message_id UNINDEXED, entity_type UNINDEXED, text,
    ${TOKENIZER}
  )`;
