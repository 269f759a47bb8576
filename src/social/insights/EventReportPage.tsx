import { ComingSection } from "../SocialLayout";

export function EventReportPage() {
  return <ComingSection section="event-report" />;
}
