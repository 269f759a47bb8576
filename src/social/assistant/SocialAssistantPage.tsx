import { ComingSection } from "../SocialLayout";

export function SocialAssistantPage() {
  return <ComingSection section="assistant" />;
}
