/*
 * Edits the name and drawing of one seat map, with the user's changes held apart from the stored
 * values. Changes go into `edited`, which is laid over the loaded map for display and written to a
 * draft as it changes, so closing the dialog loses nothing. Saving reads the map again, lays the
 * same changes over it and stops with a conflict if the drawing has changed meanwhile. A
 * successful save or Cancel clears the draft before the dialog closes.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect, useEffectEvent, useId, useState } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { fieldErrorsOf, isAbortError, isVersionConflict, versionConflict } from "@/kernel/api/failures";
import { appConfig } from "@/kernel/config";
import { ConflictChoice } from "@/kernel/form/ConflictChoice";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useWrite } from "@/kernel/form/useWrite";
import { reportApiError } from "@/kernel/store/notices";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { FormControl } from "@/kit/form/FormControl";
import { Icon } from "@/kit/icons/Icon";
import { Input } from "@/kit/inputs/Input";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { digestOf } from "@/kit/values/digest";
import { createSeatMap, fetchSeatMap, updateSeatMap } from "../../seating/seat-map-service";
import { parseDocument, toDocumentText } from "./creator-messages";
import { seatMapsKey } from "./seat-maps-key";
import { SeatMapCreatorFrame } from "./SeatMapCreatorFrame";
import { NEW_MAP, useUnsavedSeatMaps, type SeatMapValues } from "./useUnsavedSeatMaps";

const EMPTY: SeatMapValues = { name: "", seatMapData: null, seatMapImage: null };

/**
 * Marks a drawing by a digest of its JSON text, so two separately parsed documents can be compared
 * without keeping the whole earlier one in the draft.
 */
const markOf = (seatMapData: unknown) => digestOf(toDocumentText(seatMapData) ?? "");

/**
 * A map that isn't found gives the same blank values as a new one, and a drawing that can't be
 * parsed becomes null.
 */
async function readSeatMap(eventId: string, mapKey: string): Promise<SeatMapValues> {
  const map = await fetchSeatMap(eventId, mapKey);
  return { name: map?.name ?? "", seatMapData: parseDocument(map?.data), seatMapImage: map?.image ?? null };
}

interface SeatMapDialogProps {
  event: Event;
  /** The map's id, or `NEW_MAP`. */
  mapKey: string;
  onClose: () => void;
}

/** Creates or edits a seat map. Closing keeps the unsaved work; Cancel discards it. */
export function SeatMapDialog({ event, mapKey, onClose }: SeatMapDialogProps) {
  const { t } = useTranslation("events");
  // Ties the Save button, which sits among the modal's actions outside the form, to the form that
  // it submits.
  const formId = useId();
  const isNew = mapKey === NEW_MAP;
  const { readUnsavedSeatMap, keepUnsavedSeatMap, clearUnsavedSeatMap } = useUnsavedSeatMaps(event.id);
  /** What the user has changed. A save lays it over the map of that moment, which a colleague may have drawn on. */
  const [edited, setEdited] = useState(() => readUnsavedSeatMap(mapKey));
  const [isNameMissing, setNameMissing] = useState(false);
  // Holds the edits as they were when the creator opened. The wrapping object tells "open, with no
  // edits yet" from "closed", which is undefined.
  const [beforeCreator, setBeforeCreator] = useState<{ edited?: Partial<SeatMapValues> }>();

  // The loaded map doesn't go stale while the user works on it. It leaves the cache once the
  // dialog is gone, so the next opening loads it afresh.
  const stored = useQuery({
    queryKey: [...seatMapsKey(event.id), mapKey],
    queryFn: () => readSeatMap(event.id, mapKey),
    enabled: !isNew,
    staleTime: Infinity,
    gcTime: 0,
  });
  const saved = isNew ? EMPTY : stored.data;
  // Undefined until the map has loaded, which shows the loading bar and disables Save. With a
  // stored name "Hall" and an edit of "Hall B", the form shows "Hall B" beside the stored drawing.
  const values = saved && { ...saved, ...edited };
  // Builds on the latest state, since the creator can send a drawing and a picture before the next
  // render; neither may overwrite the other.
  const change = (part: Partial<SeatMapValues>) => setEdited((now) => ({ ...now, ...part }));

  const giveUp = useEffectEvent((failure: unknown) => {
    reportApiError(failure);
    onClose();
  });
  useEffect(() => {
    if (stored.error) giveUp(stored.error);
  }, [stored.error]);

  // No edits means no draft, so loading a colleague's version also removes the kept work.
  useEffect(() => {
    if (edited) keepUnsavedSeatMap(mapKey, edited);
    else clearUnsavedSeatMap(mapKey);
  }, [edited, mapKey, keepUnsavedSeatMap, clearUnsavedSeatMap]);

  // Used where the work is saved or discarded. Plain onClose leaves the draft in place.
  function finish() {
    clearUnsavedSeatMap(mapKey);
    onClose();
  }

  const [failure, setFailure] = useState<{ words?: string; name?: string; isConflict?: boolean }>();
  const save = useWrite({
    async write(changes: Partial<SeatMapValues>, attempt) {
      const now = isNew ? EMPTY : await readSeatMap(event.id, mapKey);
      // `drawnOn` is the mark of the drawing that the user began with. If they turned A into B,
      // the save passes while A is stored, or when B already is, as after a save whose answer got
      // lost; a stored C is a conflict. A change of name alone has no mark, and sends back the
      // drawing just read.
      const { name, seatMapData, seatMapImage, drawnOn } = { ...now, ...changes };
      // A drawing is saved whole, and would take a colleague's with it.
      if (drawnOn && ![drawnOn, markOf(seatMapData)].includes(markOf(now.seatMapData))) throw versionConflict({});
      const map = { name: name.trim(), image: seatMapImage, data: toDocumentText(seatMapData) };
      return isNew
        ? createSeatMap(event.id, event.venue?.id, map, attempt)
        : updateSeatMap(event.id, { ...map, id: mapKey });
    },
    refreshes: { queryKey: seatMapsKey(event.id) },
    success: t(isNew ? "ticket.seatMap.created" : "eventTickets.seatMapUpdated"),
    // The unsaved work outlives the dialog, and is saved from the next one.
    once: (changes) => [event.id, mapKey, changes],
  });

  // Takes the changes as an argument because a conflict choice can save with another `drawnOn`
  // than the one in state.
  async function submit(changes = edited ?? {}) {
    setFailure(undefined);
    try {
      await save(changes);
      finish();
    } catch (refusal) {
      if (isAbortError(refusal)) return;
      const [words, isConflict] = [claimFailure(refusal), isVersionConflict(refusal)];
      setFailure({ words, isConflict, name: fieldErrorsOf(refusal)?.name });
    }
  }

  const settled = (choose: () => void) => () => {
    setFailure(undefined);
    choose();
  };

  return (
    <BaseModal
      isOpen
      size="lg"
      title={t(isNew ? "ticket.seatMap.createSeatMap" : "eventTickets.editSeatMap")}
      onClose={() => !save.isPending && onClose()}
      actions={
        <>
          <Button variant="tertiary" disabled={save.isPending} onClick={finish}>
            {t("common:cancel")}
          </Button>
          <Button type="submit" form={formId} disabled={!values} isLoading={save.isPending}>
            {t("common:save")}
          </Button>
        </>
      }
      additionalContent={
        beforeCreator &&
        values && (
          <SeatMapCreatorFrame
            data={values.seatMapData}
            image={values.seatMapImage}
            onDataChange={(seatMapData) =>
              change({ seatMapData, drawnOn: edited?.drawnOn ?? markOf(saved?.seatMapData) })
            }
            onImageChange={(seatMapImage) => change({ seatMapImage })}
            onClose={() => setBeforeCreator(undefined)}
            onCancel={() => {
              // Cancel in the creator undoes everything it sent, including the mark of the
              // starting drawing, but keeps edits made before it opened.
              setEdited(beforeCreator.edited);
              setBeforeCreator(undefined);
            }}
          />
        )
      }
    >
      {values ? (
        <form
          id={formId}
          noValidate
          className="tw:flex tw:flex-col tw:gap-4"
          onSubmit={(pressed) => {
            pressed.preventDefault();
            // A name of spaces counts as missing. The error also checks the current name, so it
            // disappears as soon as one is typed.
            setNameMissing(!values.name.trim());
            if (values.name.trim()) void submit();
          }}
        >
          <FormControl
            required
            label={t("common:name")}
            htmlFor={`${formId}-name`}
            error={isNameMissing && !values.name.trim() ? t("common:required") : failure?.name}
          >
            <Input
              id={`${formId}-name`}
              data-autofocus
              value={values.name}
              onChange={({ target }) => change({ name: target.value })}
            />
          </FormControl>
          <Drawing values={values} onOpenCreator={() => setBeforeCreator({ edited })} />
          {failure?.isConflict ? (
            <ConflictChoice
              conflict={{
                loadTheirs: settled(() => setEdited(undefined)),
                keepMine: settled(() => void submit({ ...edited, drawnOn: markOf(saved?.seatMapData) })),
              }}
            />
          ) : (
            failure &&
            !failure.name && (
              <Callout iconName="error-circle" role="alert">
                {failure.words}
              </Callout>
            )
          )}
        </form>
      ) : (
        <LoadingBar />
      )}
    </BaseModal>
  );
}

/**
 * Tells apart a map with a picture, one drawn without a picture, and one not drawn yet. Without a
 * configured creator, a warning takes the button's place.
 */
function Drawing({ values, onOpenCreator }: { values: SeatMapValues; onOpenCreator: () => void }) {
  const { t } = useTranslation("events", { keyPrefix: "ticket.seatMap" });
  return (
    <div className="tw:flex tw:min-h-52 tw:flex-col tw:items-center tw:justify-center tw:gap-3 tw:rounded-card tw:border tw:border-line tw:bg-canvas tw:p-4 tw:text-center">
      {values.seatMapImage ? (
        <img src={values.seatMapImage} alt={t("picture")} className="tw:max-h-72 tw:max-w-full tw:object-contain" />
      ) : (
        <p className="tw:text-sm tw:text-ink-soft">{t(values.seatMapData ? "noPicture" : "notDrawn")}</p>
      )}
      {appConfig.SEAT_MAP_CREATOR_HOST ? (
        <Button variant="tertiary" size="sm" startIcon={<Icon name="edit" size={14} />} onClick={onOpenCreator}>
          {t("openCreator")}
        </Button>
      ) : (
        <Callout iconName="warning">{t("noCreator")}</Callout>
      )}
    </div>
  );
}
