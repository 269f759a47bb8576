import { readRecord, readText } from "@/kernel/api/loose-values";

interface TicketFile {
  name: string;
  bytes: Uint8Array<ArrayBuffer>;
}

/** The PDF in an answer of the ticket printing service, where it holds one. */
export function ticketFileOf(answer: unknown): TicketFile | undefined {
  const { ticketsData, ticketsFile } = readRecord(answer);
  const [data, name] = [readText(ticketsData), readText(ticketsFile)];
  return data && name ? { name, bytes: Uint8Array.from(atob(data), (letter) => letter.charCodeAt(0)) } : undefined;
}

export const toPdf = ({ bytes }: TicketFile): Blob => new Blob([bytes], { type: "application/pdf" });

export async function toZip(files: TicketFile[]): Promise<Blob> {
  const { zipSync } = await import("fflate");
  // A PDF is packed already.
  const archive = zipSync(Object.fromEntries(files.map(({ name, bytes }) => [name, bytes])), { level: 0 });
  return new Blob([archive as Uint8Array<ArrayBuffer>], { type: "application/zip" });
}

const FRAME = "tickets-pdf";

/** Opens the browser's print dialog for a file. */
export function printTickets(file: TicketFile): void {
  const frame =
    document.querySelector<HTMLIFrameElement>(`#${FRAME}`) ??
    Object.assign(document.createElement("iframe"), {
      id: FRAME,
      name: FRAME,
      tabIndex: -1,
      ariaHidden: "true",
      // Some browsers draw no PDF in a frame that is hidden or has no size.
      style: "position: fixed; left: -9999px; width: 600px; height: 600px",
    });
  // The viewer still reads the file after the frame has loaded, so an address lasts until the next.
  URL.revokeObjectURL(frame.src);
  frame.onload = () => {
    const focused = document.activeElement as HTMLElement | null;
    frame.contentWindow?.focus();
    frame.contentWindow?.print();
    // The dialog's keys, such as Escape, work only with the focus in it.
    focused?.focus();
  };
  frame.src = URL.createObjectURL(toPdf(file));
  if (!frame.isConnected) document.body.append(frame);
}
