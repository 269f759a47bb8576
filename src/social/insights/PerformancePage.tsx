import { ComingSection } from "../SocialLayout";

export function PerformancePage() {
  return <ComingSection section="analytics" />;
}
