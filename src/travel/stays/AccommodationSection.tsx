import { SendRegularlyButton } from "@/people/SendRegularlyButton";
import { PlainSection } from "@/workspace/PlainSection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { accommodations } from "../accommodations";

export function AccommodationSection() {
  const { eventId, canExport } = useWorkspace();
  return (
    <PlainSection
      section="accommodation"
      of={accommodations}
      actions={canExport && <SendRegularlyButton eventId={eventId} kind="rooming_list" />}
    />
  );
}
