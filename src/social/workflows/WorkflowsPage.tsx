import { ComingSection } from "../SocialLayout";

export function WorkflowsPage() {
  return <ComingSection section="workflows" />;
}
