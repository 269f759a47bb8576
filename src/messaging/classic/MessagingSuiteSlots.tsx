import type { ReactNode } from "react";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { MessagingSlotsContext } from "../hub/design-editor-slot";
import { useMailchimpSection } from "./useMailchimpSection";

/** Lends the open event's or brand's Mailchimp section to the hub. */
export function MessagingSuiteSlots({ children }: { children: ReactNode }) {
  const section = useMailchimpSection(useFrameNavigation().viewer);
  return <MessagingSlotsContext value={section ? { mailchimp: () => section } : {}}>{children}</MessagingSlotsContext>;
}
