import { ComingSection } from "../SocialLayout";

export function AudienceVoicePage() {
  return <ComingSection section="voice" />;
}
