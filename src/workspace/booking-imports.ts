import { apiClient } from "@/kernel/api/api-client";
import { id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import { refresh } from "@/kernel/cache/refresh";
import { useWrite } from "@/kernel/form/useWrite";
import { collection } from "./collection";
import { useWorkspace } from "./useWorkspace";

const ImportedFile = record({ id, filename: text, documentId: optional(text) });

const BookingImport = record({
  id,
  /** "uploading" or "processing" while Orin reads; then "needs_review", "completed" or "failed". */
  status: text,
  createdAt: text,
  documents: list(ImportedFile),
  /** The files of one artist each. */
  groups: list(record({ name: text, talentBookingId: optional(text), fileIds: list(id) })),
  /** The artists who got something from it. */
  resultingBookings: list(record({ id, name: text })),
  /** The files that Orin couldn't match to an artist. */
  unassignedFiles: list(record({ id, filename: text, inferredName: text })),
  version: number,
});
/** Contracts, tickets and riders that were handed in together, for Orin to put with the right artists. */
export type BookingImport = Infer<typeof BookingImport>;

export const bookingImports = collection({
  path: "booking-imports",
  kind: "booking_import",
  of: BookingImport,
  label: "eventManagement:records.bookingImport",
  nameOf: ({ documents }) => documents[0]?.filename ?? "",
  keeps: ["documents", "groups", "resultingBookings", "unassignedFiles"],
  isUnversioned: true,
});

/** The ways to change imports, beside `useCollection(bookingImports).remove`, which dismisses one. */
export function useBookingImports() {
  const { eventId } = useWorkspace();
  const path = `event/${eventId}/${bookingImports.path}`;
  const refreshes = { path };
  return {
    startBookingImport: useWrite({
      write({ files }: { files: File[] }, attempt) {
        const form = new FormData();
        for (const file of files) form.append("files", file);
        return apiClient.post(path, form, attempt);
      },
      refreshes,
    }),
    /** The stream tells of an import's status only: this brings what has come of it. */
    loadBookingImport: () => refresh(refreshes),
    assignUnassignedFile: useWrite({
      write: ({ importId, fileId, artistId }: { importId: string; fileId: string; artistId: string }, attempt) =>
        apiClient.post(
          `${path}/${importId}/files/${fileId}/assign`,
          { talent_booking_id: toServerId(artistId) },
          attempt,
        ),
      refreshes,
    }),
  };
}
