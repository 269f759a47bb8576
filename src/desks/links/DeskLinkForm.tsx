/*
 * One dialog both makes a desk link and changes an existing one, depending on whether a link is
 * passed in. The chosen kind decides which fields appear, and it moves the suggested end along for
 * as long as nobody has set another. On saving, an override or a zone that doesn't suit the kind
 * is dropped. A new link is handed to onMade, while a change goes to update alone.
 */
import { useState } from "react";
import { fromZonedInputValue } from "@/artists/event-clock";
import { MomentField } from "@/artists/MomentField";
import { stages } from "@/artists/stages";
import { useOpenEvent, usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { CheckboxField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { parseUtc } from "@/kit/values/parse-utc";
import { zones } from "@/people/passes";
import { useCollection } from "@/workspace/useCollection";
import { useDeskLinkActions, type DeskLink, type DeskLinkMade } from "../desk-links";
import { useDesksLabels } from "../useDesksLabels";
import { canRefuse, isForGuests, isOfStage } from "../desk-kinds";

/**
 * The kinds whose form asks for a place.
 */
const STANDS_SOMEWHERE = ["hand_out", "meal_point", "registration", "kitchen"];
const HOUR_MS = 3_600_000;

/**
 * The day after the event, or tomorrow once that has passed. A desk for guests ends that night, also where the event runs
 * late, so that nobody takes it for the desk of the next evening.
 */
function useUsualEnd() {
  const { endDate, timezone } = usePlannedEvent();
  // The clock is read once, when the form mounts. The suggested end must come out the same on
  // every render, because the kind field compares it with the present value to tell whether
  // somebody has changed it.
  const [now] = useState(Date.now);
  const end = endDate ? +parseUtc(fromZonedInputValue(endDate, timezone) ?? "") : now;
  return (kind: string): string => {
    // With an end at 20:00 on Friday still ahead, a guest kind gets 02:00 on Saturday and other
    // kinds 20:00 on Saturday. Once the end has passed, the hours count from now. `end || now`
    // also catches an end that couldn't be parsed, since Math.max would pass NaN on.
    const last = Math.max(end || now, now) + (isForGuests(kind) ? 6 : 24) * HOUR_MS;
    // Cuts the milliseconds and the Z off the ISO text, so "T20:00:00.000Z" becomes " 20:00:00".
    // The result is still UTC, though it no longer says so.
    return new Date(last).toISOString().slice(0, 19).replace("T", " ");
  };
}

interface DeskLinkFormProps {
  link?: DeskLink;
  kinds: string[];
  startKind?: string;
  onMade: (made: DeskLinkMade) => void;
  onClose: () => void;
}

export function DeskLinkForm({ link, kinds, startKind, onMade, onClose }: DeskLinkFormProps) {
  const { t, kindLabel, zoneLabel } = useDesksLabels();
  const { id: eventId } = useOpenEvent();
  const { create, update } = useDeskLinkActions(eventId);
  const ofEvent = useCollection(zones);
  const everyStage = useCollection(stages).rows.map(({ id, name }) => ({ value: id, label: name }));
  // An existing link's kind wins over the one asked for, and that over the first on offer. With no
  // kinds at all it is an empty string.
  const startingKind = link?.deskKind ?? startKind ?? kinds[0] ?? "";
  const usualEndOf = useUsualEnd();
  // "0" is the option for no particular zone; it exists in the form and becomes null when a link
  // is created.
  const gates = [
    { value: "0", label: zoneLabel() },
    ...ofEvent.rows.map(({ id, name }) => ({ value: id, label: name })),
  ];
  return (
    <FormDialog
      title={t(link ? "form.editTitle" : "form.title")}
      submitLabel={link ? undefined : t("form.submit")}
      initialValues={{
        id: link?.id,
        version: link?.version ?? 0,
        deskKind: startingKind,
        name: link?.name ?? "",
        expiresAt: (link ? link.expiresAt : usualEndOf(startingKind)) as string | null,
        canOverride: link?.canOverride ?? false,
        zoneId: link?.zoneId ?? "0",
        stageId: "",
        servicePoint: link?.servicePoint ?? "",
      }}
      onSubmit={async ({ id: _, version, deskKind, zoneId, stageId, canOverride, ...values }) => {
        // The box may have been ticked before the kind was switched to one that doesn't show it,
        // so the tick counts only where the kind can refuse.
        const input = { ...values, canOverride: canOverride && canRefuse(deskKind) };
        // The version held by the form replaces the link's own, so the update names the state that
        // the form was filled from. Kind, zone and stage are left out of the changes, as their
        // fields aren't shown for an existing link.
        if (link) return update({ link: { ...link, version }, changes: input });
        // A zone picked before the kind was switched away from a staff gate is dropped here.
        const zone = deskKind === "staff_gate" && zoneId !== "0" ? zoneId : null;
        // No stage chosen means every stage, and goes out as null instead of an empty string.
        return onMade(await create({ ...input, deskKind, zoneId: zone, stageId: stageId || null }));
      }}
      onClose={onClose}
    >
      {({ values: { deskKind, expiresAt }, set }) => (
        <>
          {!link && kinds.length > 1 && (
            <SelectField
              name="deskKind"
              label={t("form.kind")}
              required
              options={kinds.map((value) => ({ value, label: kindLabel(value) }))}
              onChange={(kind) => expiresAt === usualEndOf(deskKind) && set("expiresAt", usualEndOf(kind))}
            />
          )}
          <TextField
            name="name"
            label={t("form.name")}
            placeholder={t("form.namePlaceholder")}
            maxLength={100}
            required
          />
          {!link && deskKind === "staff_gate" && <SelectField name="zoneId" label={t("form.gate")} options={gates} />}
          {!link && isOfStage(deskKind) && (
            <SelectField
              name="stageId"
              label={t("form.stage")}
              isClearable
              placeholder={t("form.everyStage")}
              options={everyStage}
            />
          )}
          {STANDS_SOMEWHERE.includes(deskKind) && (
            <TextField name="servicePoint" label={t("form.place")} maxLength={100} />
          )}
          <MomentField
            onViewersClock
            isEnd
            name="expiresAt"
            label={t("form.until")}
            required={!link || !!link.expiresAt}
          />
          {canRefuse(deskKind) && (
            <CheckboxField name="canOverride" label={t("form.canOverride")} hint={t("form.canOverrideHint")} />
          )}
        </>
      )}
    </FormDialog>
  );
}
