import { EventList } from "./EventList";

/** What makes the event accessible, and who provides it. */
export const AccessibilitySection = () => <EventList list="accessibility" />;
