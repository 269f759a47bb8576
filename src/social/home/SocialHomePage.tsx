import { ComingSection } from "../SocialLayout";

export function SocialHomePage() {
  return <ComingSection section="overview" />;
}
