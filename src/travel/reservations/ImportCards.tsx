/*
 * Lists the booking imports as cards, newest first, for those who may manage the workspace.
 * ImportCards holds the collection, the field conflicts and both dialogs; a card gets its import
 * and a count and reports clicks back. A card whose import has ended without any visible result
 * asks for the imports to be loaded again.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { useTranslation } from "react-i18next";
import { FieldConflictsModal } from "@/artists/FieldConflictsModal";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Card } from "@/kit/layout/Card";
import { bookingImports, useBookingImports, type BookingImport } from "@/workspace/booking-imports";
import { UnassignedImportFiles } from "@/workspace/UnassignedImportFiles";
import { useCollection } from "@/workspace/useCollection";
import { useFieldValues } from "@/workspace/useFieldValues";
import { useRemoval } from "@/workspace/useRemoval";
import { useWorkspace } from "@/workspace/useWorkspace";

/** The booking documents that Orin reads or has read, until somebody puts them aside. */
export function ImportCards() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "travel.imports" });
  const format = useFormat();
  const { canManage } = useWorkspace();
  const imports = useCollection(bookingImports);
  // The dialog names the files that are still unassigned. It is used only for imports that have
  // some; the others are removed without a question.
  const removal = useRemoval(imports, ({ unassignedFiles }) => ({
    title: t("removal.title"),
    message: t("removal.body", { files: format.and(unassignedFiles.map(({ filename }) => filename)) }),
    label: t("dismiss"),
  }));
  const { fieldConflicts } = useFieldValues();
  // Only the id is kept, so the open dialog gets the conflicts as they are at each render, not a
  // copy from the moment of the click.
  const [reviewed, setReviewed] = useState<string>();
  // toSorted makes a new array and leaves the collection's own rows in their order.
  const newestFirst = imports.rows.toSorted((one, other) => other.createdAt.localeCompare(one.createdAt));
  const conflictsOf = (importId: string) =>
    fieldConflicts.filter(({ detectedDuringImportId }) => detectedDuringImportId === importId);
  // Stands after the hooks, because React needs them called in the same order even when canManage
  // changes.
  if (!canManage) return null;
  return (
    <>
      {newestFirst.map((each) => (
        <ImportCard
          key={each.id}
          of={each}
          conflicts={conflictsOf(each.id).length}
          onReview={() => setReviewed(each.id)}
          onDismiss={() => (each.unassignedFiles.length ? removal.remove(each) : void imports.remove(each))}
        />
      ))}
      {reviewed && <FieldConflictsModal conflicts={conflictsOf(reviewed)} onClose={() => setReviewed(undefined)} />}
      {removal.dialog}
    </>
  );
}

/**
 * The card changes nothing itself: whether dismissing needs a question first is decided in
 * ImportCards.
 */
interface ImportCardProps {
  of: BookingImport;
  conflicts: number;
  onReview: () => void;
  onDismiss: () => void;
}

function ImportCard({ of: each, conflicts, onReview, onDismiss }: ImportCardProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "travel.imports" });
  const format = useFormat();
  // As an effect event, the loader can be called from the effect without being one of its
  // dependencies, so a new function on a later render doesn't cause another load.
  const load = useEffectEvent(useBookingImports().loadBookingImport);
  const { status, documents, resultingBookings } = each;
  // While this holds, the card can't be dismissed and its subtitle says that it is being read.
  const isReading = ["uploading", "processing"].includes(status);
  // The stream tells that Orin is done, but not of what she has found.
  const isUnread = !isReading && !resultingBookings.length && !each.unassignedFiles.length;
  // Runs on mount and when isUnread changes. If the load brings no results, isUnread stays true
  // and the effect doesn't run again, so an import in which nothing was found causes no endless
  // loading.
  useEffect(() => {
    if (isUnread) void load();
  }, [isUnread]);
  // The general title steps in when joining the file names gives an empty text.
  return (
    <Card
      icon="sparkle"
      title={format.and(documents.map(({ filename }) => filename)) || t("title")}
      subtitle={
        isReading
          ? t("reading")
          : resultingBookings.length
            ? t("found", { names: format.and(resultingBookings.map(({ name }) => name)) })
            : undefined
      }
      rightAction={<StatusBadge status={status} texts="eventManagement:travel.imports.statuses" />}
    >
      <UnassignedImportFiles of={each} />
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        {conflicts > 0 && (
          <Button size="sm" onClick={onReview}>
            {t("review", { count: conflicts })}
          </Button>
        )}
        {!isReading && (
          <Button size="sm" variant="tertiary" data-confirms onClick={onDismiss}>
            {t("dismiss")}
          </Button>
        )}
      </div>
    </Card>
  );
}
