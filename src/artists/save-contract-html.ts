import { saveBlob } from "@/kernel/downloads/save-file";

/** Saves a signed contract under its title. */
export function saveContractHtml(html: string, title: string): void {
  const name = title
    .replaceAll(/[^\p{L}\p{N} ._-]/gu, "")
    .slice(0, 120)
    .trim();
  saveBlob(new Blob([html], { type: "text/html" }), `${name || "contract"}.html`);
}
