import { ComingSection } from "../SocialLayout";

export function WorkQueuePage() {
  return <ComingSection section="work" />;
}
