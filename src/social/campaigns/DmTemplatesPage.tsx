import { ComingSection } from "../SocialLayout";

export function DmTemplatesPage() {
  return <ComingSection section="templates" />;
}
