const MINUTE = 60_000;

/** Lets the browser save the contents under a name. */
export function saveBlob(contents: Blob, name: string): void {
  const address = URL.createObjectURL(contents);
  const link = document.createElement("a");
  link.href = address;
  link.download = name;
  link.hidden = true;
  document.body.append(link);
  link.click();
  link.remove();
  setTimeout(() => URL.revokeObjectURL(address), MINUTE);
}

/** Saves CSV text, marked so that spreadsheets read its accents right. */
export const saveCsvFile = (csv: string, name: string): void =>
  saveBlob(new Blob(["\uFEFF", csv.replace(/^\uFEFF/, "")], { type: "text/csv;charset=utf-8" }), name);

/** Saves the file of a request made with `responseType: "blob"`, under the name that its answer carries. */
export const saveDownload = ({ data, headers }: { data: Blob; headers: Headers }, fallbackName: string): void =>
  saveBlob(data, fileNameFromContentDisposition(headers.get("Content-Disposition"), fallbackName));

export function fileNameFromContentDisposition(header: string | null | undefined, fallback: string): string {
  const encoded = /filename\*\s*=\s*(?:UTF-8'[^']*')?([^;]*)/i.exec(header ?? "")?.[1];
  if (encoded) {
    try {
      return decodeURIComponent(encoded.trim().replace(/^"|"$/g, "")) || fallback;
    } catch {
      // The plain name stands beside the encoded one for just this case.
    }
  }
  return /filename\s*=\s*"?([^";]*)/i.exec(header ?? "")?.[1]?.trim() || fallback;
}
