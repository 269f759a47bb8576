import { ComingSection } from "../SocialLayout";

export function CommentsInboxPage() {
  return <ComingSection section="comments" />;
}
