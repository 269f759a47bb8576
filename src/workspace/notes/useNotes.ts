/*
 * Joins the notes with the event's team by customer id. The two load separately, so notes appear
 * before the names are known and are named again once the team is there.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { notes } from "./notes";
import { eventTeamQuery } from "../presence";
import { useCollection } from "../useCollection";

/** The workspace's notes, with the names of those who wrote and changed them. */
export function useNotes() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "notes" });
  const { id: eventId } = useOpenEvent();
  const { data: team } = useQuery(eventTeamQuery(eventId));
  const list = useCollection(notes);
  function nameOf(customerId: string | null): string | undefined {
    const member = team?.members.find((each) => each.customerId === customerId);
    return member?.name || member?.email;
  }
  // An author who isn't found is called by the general word for a teammate, whereas an unknown
  // editor stays undefined. `data` stays undefined until the notes are loaded, while `rows` is
  // then an empty list.
  const named = list.data?.map((note) => ({
    ...note,
    author: note.createdByCustomerId ? (nameOf(note.createdByCustomerId) ?? t("teammate")) : undefined,
    editedBy: note.editedAt ? nameOf(note.updatedByCustomerId) : undefined,
  }));
  return { ...list, data: named, rows: named ?? [] };
}
