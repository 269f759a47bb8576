import { ComingSection } from "../SocialLayout";

export function SocialAccountsPage() {
  return <ComingSection section="accounts" />;
}
