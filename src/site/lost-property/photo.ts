import { acceptsFile } from "@/kit/files/accepts-file";

export const PHOTO_TYPES = [".jpg", ".jpeg", ".png", ".webp"];
const MOST_PHOTO_BYTES = 10_000_000;

/** Why a photo can't be sent, by the server's word for it; nothing for one that can. */
export function photoRefusal(file: File): string | undefined {
  if (!acceptsFile(file, PHOTO_TYPES)) return "photo_type";
  return file.size >= MOST_PHOTO_BYTES ? "photo_too_large" : undefined;
}
