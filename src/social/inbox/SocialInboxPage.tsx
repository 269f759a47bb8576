import { ComingSection } from "../SocialLayout";

export function SocialInboxPage() {
  return <ComingSection section="inbox" />;
}
