/*
 * Gives the Mailchimp settings for an event or a brand, or null where they shouldn't appear. Role
 * and route configuration are checked first, then the section gets its origin, its current list
 * and the matching way to save.
 */
import { readRecord, readText } from "@/kernel/api/loose-values";
import { asyncComponent } from "@/kernel/async-component";
import type { Brand } from "@/kernel/brands/brand";
import { UPDATE_BRAND } from "@/kernel/brands/brand-actions";
import type { Event } from "@/kernel/events/event";
import { saveEvent } from "@/kernel/events/event-actions";
import { getRouteConfig } from "@/kernel/frame/white-label";
import { useIsKsStaff } from "../use-messaging-access";

const MailchimpSection = asyncComponent(async () => (await import("./MailchimpSection")).MailchimpSection);

interface MailchimpOwner {
  brand?: Brand | null;
  /** Goes before the brand. */
  event?: Event | null;
}

/**
 * Only an explicit true counts, so a route without appearance settings offers nothing.
 */
const isOffered = (route: string) => getRouteConfig(route).appearance?.showMailchimpSection === true;
const listOf = (owner: object) => readText(readRecord(owner).mailchimpListId) ?? "";

/** Nothing where the domain doesn't offer Mailchimp, or the viewer may not set it up. */
export function useMailchimpSection({ brand, event }: MailchimpOwner) {
  const isStaff = useIsKsStaff();
  // Once an event is given it decides alone: a viewer without the right role on it gets null, even
  // if the brand would allow the section.
  if (event) {
    // A missing role becomes an empty string, which is in neither list entry.
    const may = isStaff || ["owner", "admin"].includes(event.self?.role ?? "");
    return may && isOffered("/event/:id/messaging") ? (
      <MailchimpSection
        origin={{ type: "events", id: event.id }}
        mailchimpListId={listOf(event)}
        updateFunc={(attributes) => saveEvent(event.id, { attributes })}
      />
    ) : null;
  }
  return brand && (isStaff || brand.isOwner || brand.isAdmin) && isOffered("/brand/:id/messaging") ? (
    <MailchimpSection
      origin={{ type: "brand", id: brand.id }}
      mailchimpListId={listOf(brand)}
      updateFunc={(settings) => UPDATE_BRAND(brand.id, settings)}
    />
  ) : null;
}
