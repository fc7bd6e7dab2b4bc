import { useEffect, useEffectEvent, useRef } from "react";
import type { Href } from "@/platform/router";
import { useIsFocused, useRouter } from "./navigation";

/** Replaces its screen with another, once, as soon as its screen is the top one. */
export function Redirect({ href }: { href: Href }) {
  const router = useRouter();
  const focused = useIsFocused();
  const done = useRef(false);
  const redirect = useEffectEvent(() => {
    if (!done.current) router.replace(href);
    done.current = true;
  });
  useEffect(() => {
    if (focused) redirect();
  }, [focused]);
  return null;
}
