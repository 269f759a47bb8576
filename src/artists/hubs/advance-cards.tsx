/*
 * Holds three cards about an act's advance: the sections still open, the people to call and the
 * latest changes. They take the same advance, which is undefined until one has been started, and
 * each has its own text for that. Only the contacts have a second source, the booking, for when
 * the advance names nobody. Sections, roles and states get their words from the same labels, so
 * they read alike in all the cards.
 */
import { useTranslation } from "react-i18next";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RecordRow } from "@/kit/display/RecordList";
import { PhoneLink } from "@/kit/phone/PhoneLink";
import type { Advance, AdvanceHistoryEntry } from "../advancing";
import { openSections } from "../advancing/advance-state";
import type { ArtistBooking } from "../artists";
import { HubCard, HubNote } from "../HubCard";
import { useAdvancingLabels } from "../useAdvancingLabels";
import { useHubFormat } from "./useHubFormat";

interface AdvanceCardProps {
  /** None before it has started. */
  advance?: Advance;
  onOpen?: () => void;
}

/** What isn't agreed with the act's team yet. */
export function AdvanceCard({ advance, onOpen }: AdvanceCardProps) {
  const { t } = useTranslation("eventHubs");
  const { sectionLabel } = useAdvancingLabels();
  const format = useHubFormat();
  // Tells three states apart: undefined when there is no advance, an empty list when all is
  // agreed, and otherwise the sections to show. An empty list must not be treated as missing, or a
  // finished advance would look like one not started.
  const open = advance && openSections(advance);
  return (
    <HubCard title={t("performer.cards.advance")} icon="details" onOpen={onOpen}>
      {!open && <HubNote>{t("performer.empty.advance")}</HubNote>}
      {open?.length === 0 && <HubNote>{t("performer.advanceDone")}</HubNote>}
      {open?.map((section) => (
        <RecordRow
          key={section.id}
          title={sectionLabel(section, advance?.participantKind)}
          notes={section.dueDate && t("common.due", { date: format.day(section.dueDate) })}
        >
          <StatusBadge size="small" status={section.status} texts="eventAdvancing:sectionStatus" />
        </RecordRow>
      ))}
    </HubCard>
  );
}

/** Whom to call: the act's team, or the contact of its booking. */
export function ContactsCard({ artist, advance, onOpen }: AdvanceCardProps & { artist: ArtistBooking }) {
  const { t } = useTranslation("eventHubs", { keyPrefix: "performer" });
  const { roleLabel } = useAdvancingLabels();
  const { primaryContactName: name, primaryContactEmail: email, primaryContactPhone: phone } = artist;
  // Brought into the shape of a team member so that both are drawn by the same rows. The fixed id
  // serves as the key, which can't clash because this contact never stands beside the team.
  const ofBooking = { id: "booking", name: name ?? "", role: "", email: email ?? "", phone: phone ?? "" };
  const team = advance?.collaborators.map((contact) => ({ ...contact, role: roleLabel(contact.role) })) ?? [];
  // The booking's contact steps in only when the team is empty and at least one of its name, email
  // and phone is filled. With a team of two it is left out; with neither, the list is empty and
  // the note shows.
  const contacts = team.length || !(name || email || phone) ? team : [ofBooking];
  return (
    <HubCard title={t("cards.contacts")} icon="people" onOpen={onOpen}>
      {!contacts.length && <HubNote>{t("empty.contacts")}</HubNote>}
      {contacts.map((contact) => (
        <RecordRow
          key={contact.id}
          title={contact.name || contact.email}
          notes={[
            contact.email && <a href={`mailto:${contact.email}`}>{contact.email}</a>,
            contact.phone && <PhoneLink phone={contact.phone} />,
          ]}
        >
          {contact.role}
        </RecordRow>
      ))}
    </HubCard>
  );
}

/**
 * Taken from the front of the history, so the rows are the latest ones only if the history comes
 * newest first.
 */
const LATEST = 5;
/**
 * Kinds of change with a sentence of their own that names a section. A new kind needs an entry
 * here and a text under "activity.", else it reads as "other".
 */
const OF_SECTION = ["status_changed", "fields_updated", "prefilled", "file_added", "section_added"];
/**
 * The same for changes to the advance as a whole, whose sentences name no section.
 */
const OF_ADVANCE = ["advance_status_changed", "signed_off", "reopened"];

/** Who has changed what in the advance lately. */
export function AdvanceActivityCard({ advance }: AdvanceCardProps) {
  const { t } = useTranslation("eventHubs", { keyPrefix: "performer" });
  const { formatInstant, sectionLabel, sectionStatusLabel } = useAdvancingLabels();

  // Whether the entry has a section decides which list its kind must be in. A "status_changed"
  // without a section falls back to "other", since its sentence would have a gap where the
  // section's name belongs.
  function sentence({ kind, sectionKey, sectionLabel: label, toStatus }: AdvanceHistoryEntry): string {
    const section = sectionKey && sectionLabel({ sectionKey, label }, advance?.participantKind);
    const isKnown = (section ? OF_SECTION : OF_ADVANCE).includes(kind);
    return t(`activity.${isKnown ? kind : "other"}`, { section, status: toStatus && sectionStatusLabel(toStatus) });
  }
  const latest = advance?.history.slice(0, LATEST) ?? [];
  // Rows are keyed by their place, so a new entry at the front moves the others on to new keys;
  // they must hold no state of their own. An entry without an actor is put down to the system.
  return (
    <HubCard title={t("cards.activity")} icon="notes">
      {!latest.length && <HubNote>{t("empty.activity")}</HubNote>}
      {latest.map((entry, place) => (
        <RecordRow key={place} title={sentence(entry)} notes={t(`actor.${entry.actorKind || "system"}`)}>
          {formatInstant(entry.createdAt)}
        </RecordRow>
      ))}
    </HubCard>
  );
}
