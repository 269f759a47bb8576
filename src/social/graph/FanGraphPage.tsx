import { ComingSection } from "../SocialLayout";

export function FanGraphPage() {
  return <ComingSection section="graph" />;
}
