import { saveBlob } from "@/kernel/downloads/save-file";

/** Letters and digits of any script count. */
export function contractFileName(title: string): string {
  const name = title.replaceAll(/[^\p{L}\p{N} ._-]/gu, "").slice(0, 120);
  return `${name.trim() || "contract"}.html`;
}

/** Saves a signed contract, marked so that browsers read its accents and currencies right. */
export const saveContractHtml = (html: string, title: string): void =>
  saveBlob(new Blob(["\uFEFF", html], { type: "text/html;charset=utf-8" }), contractFileName(title));
