/*
 * Gives the storage step of onboarding an address, passing no props.
 */
import { OnboardingStorageScreen } from "@/onboarding/OnboardingStorageScreen";

export default function OnboardingStorageRoute() {
  return <OnboardingStorageScreen />;
}
