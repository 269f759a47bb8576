import { ComingSection } from "../SocialLayout";

export function FansPage() {
  return <ComingSection section="fans" />;
}
