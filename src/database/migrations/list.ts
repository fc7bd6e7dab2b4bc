import { migration0001 } from "./0001-initial";
import { migration0002 } from "./0002-search";
import { migration0003 } from "./0003-editSessions";
import { migration0004 } from "./0004-draftSearchBackfill";
import { migration0005 } from "./0005-messageRelations";
import { migration0006 } from "./0006-relationIntegrity";
import { migration0007 } from "./0007-moveIntegrity";
import { migration0008 } from "./0008-messageMerges";
import { migration0009 } from "./0009-searchMarksFocusDrafts";
import { migration0010 } from "./0010-focusDraftKinds";
import { migration0011 } from "./0011-messageFlowIndex";
import { migration0012 } from "./0012-activityIndexes";
import { migration0013 } from "./0013-conversationDuplicated";
import { migration0014 } from "./0014-messageMarks";
import { migration0015 } from "./0015-conversationEvents";
import { migration0016 } from "./0016-assets";
import { migration0017 } from "./0017-messageTextMarks";
import { migration0018 } from "./0018-sessionTextMarks";
import { migration0019 } from "./0019-headingTextMark";
import { migration0020 } from "./0020-blockTextMarks";
import { migration0021 } from "./0021-connectedMove";
import { migration0022 } from "./0022-highlightTextMark";
import { migration0023 } from "./0023-assetTextMarks";
import { migration0024 } from "./0024-captionsTagsMentions";
import { migration0025 } from "./0025-conversationAvatar";
import { migration0026 } from "./0026-eventsOfErased";
import type { Migration } from "./migration";

/** The history of the schema. Files in use have run these: add a new one, never change an old one. */
export const migrations: readonly Migration[] = [
  migration0001,
  migration0002,
  migration0003,
  migration0004,
  migration0005,
  migration0006,
  migration0007,
  migration0008,
  migration0009,
  migration0010,
  migration0011,
  migration0012,
  migration0013,
  migration0014,
  migration0015,
  migration0016,
  migration0017,
  migration0018,
  migration0019,
  migration0020,
  migration0021,
  migration0022,
  migration0023,
  migration0024,
  migration0025,
  migration0026,
];
