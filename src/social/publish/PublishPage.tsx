import { ComingSection } from "../SocialLayout";

export function PublishPage() {
  return <ComingSection section="publish" />;
}
