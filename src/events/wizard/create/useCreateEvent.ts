import { useQueryClient } from "@tanstack/react-query";
import type { FormikProps } from "formik";
import { useContext, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { failureMessage, fieldErrorsOf, ShownFailure, type FieldErrors } from "@/kernel/api/failures";
import { newRequestKey } from "@/kernel/api/request-key";
import { useFormat } from "@/kernel/format/useFormat";
import { PendingUploads } from "@/kernel/uploads/useUpload";
import { showToast } from "@/kit/popups/toast";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import type { Event } from "@/kernel/events/event";
import type { TicketFormContext } from "@/tickets/form/ticket-form-context";
import { refreshInventory } from "@/tickets/inventory-queries";
import { withPlace } from "../../form/venue/place-lookup";
import { toFormClock } from "../../form/wall-clock";
import { questionBeforeCreate, validateTemplateRows } from "../rows/row-checks";
import { figuresOf, ROWS_FIELD, rowsOf, type WizardRows } from "../rows/rows";
import type { RowKind } from "../templates/template";
import type { WizardForm } from "../wizard-form";
import { toWizardValues } from "../wizard-values";
import type { Work } from "../WizardToolbar";
import type { SaveInput } from "./event-payload";
import { rowsToSeed, seedRow, withTypeIds, type PlacedRow } from "./seed-rows";
import type { EventSave } from "./useEventSave";

const KIND_NAMES = { tickets: "ticketTypes", tables: "tableTypes", addons: "addons" };

interface Options {
  form: FormikProps<WizardForm>;
  save: EventSave;
  /** The form's rows together with the server's. */
  rows: WizardRows;
  context: TicketFormContext;
  onRefused: (fields: FieldErrors) => void;
  onCreated: (eventId: string) => void;
  /** The event itself is saved, with or without its rows: as the form held it when the save began, or as `stored`. */
  onSaved: (stored?: WizardForm) => void;
}

/** The road behind "create" and "save as draft": the event as a draft, its rows one by one, then the finished event. */
export function useCreateEvent({ form, save, rows, context, onRefused, onCreated, onSaved }: Options) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const client = useQueryClient();
  const uploads = useContext(PendingUploads);
  const { createFromForm, updateFromForm } = save;
  const { confirm, dialog } = useConfirm();
  const [work, setWork] = useState<Work>();
  const [problems, setProblems] = useState<string[]>([]);
  const isRunning = useRef(false);
  const hasFailedBefore = useRef(false);
  const isMade = useRef(false);

  const { values } = form;
  const set = (name: string, value: unknown) => void form.setFieldValue(name, value, false);

  async function toInput(kind: Work["kind"]) {
    setWork({ kind, label: t("wizard.progress.event") });
    // Not before: a duplicated tab has the same form, and makes an event of its own.
    const slugSeed = values.slugSeed || newRequestKey();
    set("slugSeed", slugSeed);
    const displayName = values.displayName.trim() || t("wizard.untitledEvent");
    return {
      values: { ...(await withPlace(values)), displayName },
      currencyCode: context.currencyCode,
      slugSeed,
    };
  }

  /** One run at a time, and none while rows are wrong or a picture is on its way. */
  async function run(kind: Work["kind"], road: () => Promise<void>) {
    if (isRunning.current) return;
    const wrong = uploads?.size ? [t("common:form.stillUploading")] : validateTemplateRows(rows, context, t);
    setProblems(wrong);
    if (wrong.length > 0) return;
    isRunning.current = true;
    try {
      await road();
    } catch (failure) {
      console.error("Failed to create event:", failure);
      const refused = fieldErrorsOf(failure);
      const isNew = kind === "create" && !values.eventId && !isMade.current;
      const headline = t(isNew ? "wizard.errors.createFailed" : "wizard.errors.draftFailed");
      setProblems([headline, ...(refused ? Object.values(refused) : [failureMessage(failure, "")])].filter(Boolean));
      if (refused) onRefused(refused);
    } finally {
      isRunning.current = false;
      setWork(undefined);
    }
  }

  /** What follows may fail: a reload then finds the event as it is, and knows what is still unsaved. */
  function takeIn(event: Event) {
    isMade.current = true;
    set("eventId", event.id);
    onSaved({ ...values, ...toWizardValues(event) });
  }

  /** The event once it and all its finished rows are on the server; nothing when a row didn't get there. */
  async function saveWithRows(kind: Work["kind"], input: Omit<SaveInput, "isDraft">): Promise<Event | undefined> {
    const draft = { ...input, eventId: values.eventId, isDraft: true };
    // Rows are priced in the event's currency and checked against its settings, so those go first.
    const event = await (values.eventId ? updateFromForm(draft) : createFromForm(draft, takeIn));
    const eventId = event.id;
    onSaved();

    const { ready, held } = rowsToSeed(rows, context);
    const isSeeded = await seed(eventId, ready, kind);
    await refreshInventory(client, eventId);
    if (!isSeeded) return undefined;
    if (held.length > 0 && (kind === "draft" || hasFailedBefore.current))
      showToast(t("wizard.errors.templateItemsNeedDetails", { count: held.length }), "warning");
    return event;
  }

  /** Each row's progress goes into the form as it happens, so that a reload or a retry takes up where this ends. */
  async function seed(eventId: string, ready: PlacedRow[], kind: Work["kind"]): Promise<boolean> {
    const ids = new Map<string, string>();
    const keysOf = (of: RowKind) => rowsOf(values, of).map(({ requestKey }) => requestKey);
    const keys = { tickets: keysOf("tickets"), tables: keysOf("tables"), addons: keysOf("addons") };
    for (const [position, placed] of ready.entries()) {
      setWork({ kind, label: t("wizard.progress.row", { current: position + 1, total: ready.length }) });
      const row = withTypeIds(placed.row, ids);
      const inForm = keys[placed.kind];
      // A row that only the server had joins the form's.
      if (!inForm.includes(row.requestKey)) inForm.push(row.requestKey);
      const path = `${ROWS_FIELD[placed.kind]}.${inForm.indexOf(row.requestKey)}`;
      set(path, { ...row, isUnsettled: true });
      try {
        const id = await seedRow(
          eventId,
          { ...placed, row },
          {
            currency: context.currencyCode,
            isNewEvent: !values.eventId,
            nameTaken: t("wizard.templateGallery.editor.duplicateName", { name: figuresOf(row).name }),
          },
        );
        ids.set(row.requestKey, id);
        set(path, { ...row, id, isUnsettled: false, saved: undefined });
      } catch (failure) {
        // Nothing was sent.
        if (failure instanceof ShownFailure) set(path, row);
        reportMissing(ready.slice(position), failure);
        return false;
      }
    }
    return true;
  }

  function reportMissing(missing: PlacedRow[], failure: unknown) {
    console.error("Failed to seed template items:", failure);
    hasFailedBefore.current = true;
    const names = missing.map(({ row }) => figuresOf(row).name);
    const reason = failureMessage(failure, "");
    setProblems([
      t("wizard.errors.templateItemsFailed"),
      t("wizard.errors.stillMissing", { names: format.and(names) }),
      ...(reason ? [`${names[0]}: ${reason}`] : []),
    ]);
    showToast(t("wizard.errors.templateItemsFailed"), "error");
  }

  async function isConfirmed(): Promise<boolean> {
    const question = questionBeforeCreate(rows, context);
    if (!question) return true;
    const items = question.heldKinds.map((kind) => t(`wizard.tickets.${KIND_NAMES[kind]}`));
    return confirm({
      title: t("wizard.confirm.title"),
      message: t(question.key, { items: format.and(items) }),
      confirmLabel: t("wizard.confirm.createAnyway"),
    });
  }

  const create = () =>
    run("create", async () => {
      if (!(await isConfirmed())) return;
      const input = await toInput("create");
      const event = await saveWithRows("create", input);
      if (!event) return;
      setWork({ kind: "create", label: t("wizard.progress.finish") });
      // A continued draft may have moved to another day since, on another device.
      const { salesEndDate, endDate } = values.eventId ? event : values;
      const finished = { ...input.values, salesEndDate: toFormClock(salesEndDate || endDate) };
      onCreated((await updateFromForm({ ...input, values: finished, eventId: event.id, isDraft: false })).id);
      showToast(t("wizard.created"), "success");
    });

  const saveDraft = () =>
    run("draft", async () => {
      if (!(await saveWithRows("draft", await toInput("draft")))) return;
      showToast(t("wizard.draftSaved"), "success");
    });

  return { create, saveDraft, work, problems, dismissProblems: () => setProblems([]), dialog };
}
