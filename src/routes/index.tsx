import { Text } from "@/design/Text";
import { useAppLanguage } from "@/strings/useAppLanguage";

export default function Index() {
  const { strings } = useAppLanguage();
  return (
    <Text as="h1" variant="title" style={{ margin: "auto" }}>
      {strings.appName}
    </Text>
  );
}
