/*
 * Runs the changes to a venue's page through one shared write: `change` hands a change to `send`,
 * and the answer is merged by id into the cached page. While a write is pending, a publish or a
 * move is only laid over the page's sections and not put in the cache, so a refusal leaves nothing
 * to undo. Failures that mean somebody else came first are claimed and become `false`, and a 409
 * also marks its section; the rest are thrown.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { failureStatus } from "@/kernel/api/failures";
import { patchQuery } from "@/kernel/cache/patch";
import { refresh } from "@/kernel/cache/refresh";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useWrite, type Attempt } from "@/kernel/form/useWrite";
import { TEXTS_OF, venuePagePath, venuePageQuery, withSections } from "./venue-page";
import { VenuePageApi, type VenuePage, type VenuePageSection, type VenueSectionInput } from "./venue-page";
import type { SectionKind } from "./venue-page";

/**
 * An add still names `section`, as `never`, so that code can read `section` off a change of any
 * kind and tell an add by its absence.
 */
export type PageChange =
  | { action: "add"; section?: never; input: VenueSectionInput & { kind: SectionKind } }
  | { action: "save"; section: VenuePageSection; input: VenueSectionInput }
  | { action: "publish"; section: VenuePageSection; isPublished: boolean }
  | { action: "move"; section: VenuePageSection; order: VenuePageSection[] }
  | { action: "remove" | "restore"; section: VenuePageSection };

/** Gives the sections that the change leaves on the page in a new form. */
async function send(venueId: string, change: PageChange, attempt: Attempt): Promise<VenuePageSection[]> {
  switch (change.action) {
    case "add":
      return [await VenuePageApi.addSection(venueId, change.input, attempt)];
    case "save":
      return [await VenuePageApi.saveSection(change.section, change.input)];
    case "publish":
      // Sends the one field and the version, so a switch can't carry along an old heading or body.
      return [await VenuePageApi.saveSection(change.section, { isPublished: change.isPublished })];
    case "move":
      return VenuePageApi.reorderSections(venueId, change.order, change.section.kind);
    case "restore":
      return [await VenuePageApi.restoreSection(change.section)];
    case "remove":
      await VenuePageApi.removeSection(change.section);
      // Nothing is left to merge; `onSuccess` takes the section out by its id.
      return [];
  }
}

/** A switch and a move show before their answer, and so go back by themselves when it is a refusal. */
function foreseen(change: PageChange | undefined): VenuePageSection[] {
  if (change?.action === "publish") return [{ ...change.section, isPublished: change.isPublished }];
  // With nothing pending, or with another action, the empty list changes nothing when it is laid
  // over the page.
  return change?.action === "move" ? change.order : [];
}

/** The writes of both lists of a venue's page, one at a time. */
export function useVenuePageMutations(venueId: string, page: VenuePage | undefined) {
  const { t } = useTranslation("venuePages");
  const [conflictedSectionId, setConflicted] = useState<string>();
  const path = venuePagePath(venueId);

  const write = useWrite({
    write: (change: PageChange, attempt) => send(venueId, change, attempt),
    onSuccess(changed, { action, section }) {
      // An add has no `section`, so the action must be compared first: `section.id` is read for a
      // removal only.
      const stays = ({ id }: VenuePageSection) => action !== "remove" || id !== section.id;
      // With no page in the cache, `before` is undefined and is given back as it is.
      patchQuery<VenuePage>(
        venuePageQuery(venueId).queryKey,
        (before) => before && { ...before, sections: withSections(before.sections, changed).filter(stays) },
      );
      setConflicted(undefined);
    },
    refreshes: { path },
    confirm({ action, section }) {
      if (action !== "remove") return undefined;
      const text = (key: string) => t(`${TEXTS_OF[section.kind]}.remove.${key}`);
      return { title: text("title"), message: text("message"), confirmLabel: text("confirm"), tone: "danger" };
    },
  });

  /** False when somebody else came first, which the section's card or editor then says. Other failures are thrown. */
  async function change(wanted: PageChange): Promise<boolean> {
    try {
      await write(wanted);
      return true;
    } catch (failure) {
      const status = failureStatus(failure);
      // An add has no section to mark, and a restored one is off the page, so their failures go to
      // the caller, a 409 included.
      if (!wanted.section || wanted.action === "restore") throw failure;
      // A 409 on a move marks the moved section and gives false. A 404 on a save gives false
      // without a mark. A 404 on a move, or a 500 on anything, is thrown.
      if (status === 409) setConflicted(wanted.section.id);
      else if (status !== 404 || wanted.action !== "save") throw failure;
      // Reached only when the caller gets false; a failure thrown above stays unclaimed.
      claimFailure(failure);
      return false;
    }
  }

  return {
    sections: withSections(page?.sections ?? [], foreseen(write.pendingInput)),
    change,
    /** The same for a button; a toast tells of a failure. */
    start: (wanted: PageChange) => change(wanted).catch(() => false),
    isWriting: write.isPending,
    conflictedSectionId,
    // The mark goes once the page has been read again, and stays if that fails.
    reloadAfterConflict: () => refresh({ path }).then(() => setConflicted(undefined)),
    dialog: write.dialog,
  };
}

export type VenuePageMutations = ReturnType<typeof useVenuePageMutations>;
