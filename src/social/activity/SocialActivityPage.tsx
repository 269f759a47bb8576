import { ComingSection } from "../SocialLayout";

export function SocialActivityPage() {
  return <ComingSection section="activity" />;
}
