import { ComingSection } from "../SocialLayout";

export function PostsPage() {
  return <ComingSection section="posts" />;
}
