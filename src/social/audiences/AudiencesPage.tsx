import { ComingSection } from "../SocialLayout";

export function AudiencesPage() {
  return <ComingSection section="audiences" />;
}
