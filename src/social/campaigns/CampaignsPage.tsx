import { ComingSection } from "../SocialLayout";

export function CampaignsPage() {
  return <ComingSection section="campaigns" />;
}
