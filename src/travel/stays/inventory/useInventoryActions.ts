/*
 * Builds the save and remove writes for one kind of inventory row. The kind picks both the address
 * and the group of texts. Changing or removing a row sends the version that was read, so that the
 * server can tell whether it has changed since. The refresh paths and failure texts also serve the
 * booking actions.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import { basePath } from "./accommodation";

/**
 * The keys double as prefixes of translation keys; the values are parts of the address, as with
 * roomTypes and room-types.
 */
const PATHS = { properties: "properties", roomTypes: "room-types", charges: "charges" } as const;

interface Saved {
  id: string;
  version: number;
  name: string;
}

/** What is read again once rooms, prices or bookings have changed. */
export const inventoryOf = (eventId: string) => ({ path: [basePath(eventId), `event/${eventId}/hotel-blocks`] });

/** Says why a write failed. */
export function useInventoryFailure() {
  const { t } = useTranslation("accommodation");
  const changedElsewhere = t("errors.changedElsewhere");
  // A row that is gone (404) and one in conflict (409) get the same words; the caller's text
  // covers other failures.
  return (otherwise: string) => ({ 404: changedElsewhere, 409: changedElsewhere, otherwise });
}

/** Saves and removes the properties, room types or charges of the open event. */
export function useInventoryActions(kind: keyof typeof PATHS) {
  const { t } = useTranslation("accommodation");
  const { id: eventId } = useOpenEvent();
  const path = `${basePath(eventId)}/${PATHS[kind]}`;
  const failureOr = useInventoryFailure();
  return {
    save: useWrite({
      // Without a row the body is posted as a new one. The version is set after the body's fields,
      // so it wins over one of the same name.
      write: ({ row, body }: { row?: Pick<Saved, "id" | "version">; body: object }, attempt) =>
        row
          ? apiClient.patch(`${path}/${row.id}`, { ...body, expected_version: row.version }, attempt)
          : apiClient.post(path, body, attempt),
      refreshes: inventoryOf(eventId),
      success: (_, { row }) => t(`${kind}.${row ? "updated" : "created"}`),
      failure: failureOr(t(`${kind}.saveFailed`)),
    }),
    remove: useWrite({
      // The version travels as a query parameter here, not in a body.
      write: ({ id, version }: Saved, attempt) =>
        apiClient.delete(`${path}/${id}`, { ...attempt, params: { expected_version: version } }),
      confirm: ({ name }) => ({
        title: t(`${kind}.deleteConfirmTitle`, { name }),
        message: t(`${kind}.deleteConfirmMessage`),
        confirmLabel: t(`${kind}.deleteConfirmAction`),
        tone: "danger",
      }),
      refreshes: inventoryOf(eventId),
      success: t(`${kind}.deleted`),
      failure: failureOr(t(`${kind}.deleteFailed`)),
    }),
  };
}
