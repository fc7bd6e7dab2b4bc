/*
 * Puts the intro scenes at their own address, without props.
 */
import { IntroScenes } from "@/onboarding/IntroScenes";

export default function IntroRoute() {
  return <IntroScenes />;
}
