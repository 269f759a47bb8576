import { apiClient } from "@/kernel/api/api-client";
import { fileNameFromContentDisposition } from "@/kernel/downloads/save-file";

export interface TicketDesignPdf {
  /** An object address, which its holder revokes. */
  url: string;
  filename: string;
}

function toPdf({ data, headers }: { data: Blob; headers: Headers }): TicketDesignPdf {
  // The address has the dashboard's origin: whatever the server calls the file, it never opens as a page.
  const url = URL.createObjectURL(new Blob([data], { type: "application/pdf" }));
  return { url, filename: fileNameFromContentDisposition(headers.get("Content-Disposition"), "ticket.pdf") };
}

/** A sample ticket of the event, in the given design or else in the one that the event uses. */
export async function eventPreview(eventId: string, designId: string | null, signal: AbortSignal) {
  const params = { design_id: designId ?? undefined };
  const path = `events/${eventId}/ticket-designs/preview`;
  return toPdf(await apiClient.get<Blob>(path, { params, signal, responseType: "blob" }));
}
