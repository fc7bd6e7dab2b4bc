import { useEffect } from "react";
import type { Href } from "@/platform/routing/router";
import { useIsFocused, useRouter } from "./navigation";

/** A screen that gives its place to another as soon as it is on top. */
export function Redirect({ href }: { href: Href }) {
  const router = useRouter();
  const focused = useIsFocused();
  useEffect(() => {
    if (focused) router.replace(href);
  }, [focused, router, href]);
  return null;
}
