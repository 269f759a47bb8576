/*
 * Reads and writes a brand's support notes and turns the API's form of a note into the shared
 * `Note`. The list is read from a path that ends in `notes`, while writes go to `note`, so whoever
 * writes has to name `notesPath` to have the list refreshed.
 */
import { apiClient } from "@/kernel/api/api-client";
import { record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import { Note } from "@/kernel/notes/note";

const BrandNote = record({ ...Note.fields, firstName: text, lastName: text, email: text });
type BrandNote = Infer<typeof BrandNote>;

/**
 * The author's three fields are taken out of the rest and folded into two. With an empty last
 * name, `trim` leaves "Owen" rather than "Owen" and a space.
 */
const toNote = ({ firstName, lastName, email, ...note }: BrandNote): Note => ({
  ...note,
  createdBy: `${firstName} ${lastName}`.trim(),
  creatorEmail: email,
});

export const notesPath = (brandId: string) => `brand/${brandId}/notes`;

export const notesQuery = (brandId: string) => ({
  ...listQuery({ path: notesPath(brandId), of: BrandNote }),
  // React Query applies `select` to what a component reads, so the cache itself keeps the
  // `BrandNote` form.
  select: (notes: BrandNote[]) => notes.map(toNote),
});

export function saveBrandNote(brandId: string, noteId: string | undefined, note: string, attempt: Attempt) {
  const body = { data: { attributes: { note: note.trim() } } };
  const path = `brand/${brandId}/note`;
  return noteId ? apiClient.put(`${path}/${noteId}`, body, attempt) : apiClient.post(path, body, attempt);
}

export const deleteBrandNote = (brandId: string, noteId: string) => apiClient.delete(`brand/${brandId}/note/${noteId}`);
