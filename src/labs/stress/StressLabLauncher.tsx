/*
 * Creates the conversation for a stress run, then redirects to it with the count in the link. It
 * renders nothing while the creation is pending, and a refusal with the error's name if it fails.
 */
import { useEffect, useRef, useState } from "react";
import { conversationHref } from "@/conversation/shared/conversationHref";
import type { Href } from "@/platform/routing/router";
import type { DatabaseClient } from "@/repositories/client";
import { Refusal } from "@/shell/DeveloperScreen";
import { Redirect } from "@/shell/navigation/Redirect";
import { errorName } from "../errorName";

/** Makes one more conversation "Stress" and gives its place to it. */
export function StressLabLauncher({ database, count }: { database: DatabaseClient; count: number }) {
  // A ref outlives a repeated effect, so changed props or Strict Mode's second pass do not create
  // another conversation.
  const started = useRef(false);
  const [href, setHref] = useState<Href | null>(null);
  const [failure, setFailure] = useState<string | null>(null);
  useEffect(() => {
    if (started.current) return;
    started.current = true;
    database.conversations.createConversation({ title: "Stress" }).then(
      ({ id }) => setHref(conversationHref(id, undefined, { stress: String(count) })),
      (error: unknown) => setFailure(errorName(error)),
    );
  }, [database, count]);
  if (failure) return <Refusal>{`STRESS FAILED ${failure}`}</Refusal>;
  return href && <Redirect href={href} />;
}
