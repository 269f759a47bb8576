import { acceptsFile } from "@/kit/files/accepts-file";

/** What contracts, riders, invoices and answers arrive as. */
export const PAPERWORK_TYPES = [".pdf", ".doc", ".docx", ".xls", ".xlsx", ".csv", ".txt", "image/*"];

export const MOST_FILE_BYTES = 25 * 1024 ** 2;

/** Why a chosen file can't be sent, known before it is; nothing for one that can. */
export function fileRefusal(file?: Pick<File, "name" | "type" | "size"> | null) {
  if (!file) return "no_file";
  if (!acceptsFile(file, PAPERWORK_TYPES)) return "file_type";
  return file.size > MOST_FILE_BYTES ? "file_too_big" : undefined;
}
