// A name badge on paper.
import type { CSSProperties, ReactElement } from "react";
import { DrawnQrCode, type QrDrawing } from "@/kit/display/QrCode";
import { toSafeAddress } from "@/kit/values/web-address";
import type { RegistrationBadge } from "../transport/registration-transport";

const SIZES = {
  a6: { width: "148mm", height: "105mm", padding: "8mm", name: 34, line: 16, qr: 110, logo: "14mm" },
  cr80: { width: "85.6mm", height: "53.98mm", padding: "4mm", name: 18, line: 9, qr: 60, logo: "8mm" },
};
/**
 * Any size but "cr80" is drawn as A6.
 */
const sizeOf = ({ size }: Pick<RegistrationBadge, "size">) => SIZES[size === "cr80" ? "cr80" : "a6"];

/** As CSS names the paper. */
export const badgePaper = (badge: Pick<RegistrationBadge, "size">): string => {
  // Gives "85.6mm 53.98mm" for a "cr80" badge. `KioskBadgePreview` splits this at the space and
  // takes the first part as the width, so the order matters.
  const { width, height } = sizeOf(badge);
  return `${width} ${height}`;
};

interface BadgeLabels {
  qrLabel: string;
  guest: string;
  logoAlt: (organiser: string) => string;
}

type DrawnBadge = Omit<RegistrationBadge, "code" | "printNumber"> & { drawing: QrDrawing | undefined };

/**
 * Styles are inline because the preview draws this inside a frame whose document doesn't have the
 * app's style sheets. Padding counts towards the paper size, and what doesn't fit is cut off
 * instead of running onto a second page.
 */
export function buildRegistrationBadgeDocument(badge: DrawnBadge, labels: BadgeLabels): ReactElement {
  const { width, height, padding, name, line, qr, logo } = sizeOf(badge);
  const { organiser, eventName, personName, ticketTypeName, answer, drawing } = badge;
  const row: CSSProperties = { display: "flex", justifyContent: "space-between", alignItems: "flex-end", gap: padding };
  const text: CSSProperties = { margin: 0, fontSize: `${line}pt`, lineHeight: 1.3, overflowWrap: "anywhere" };
  // The logo needs both an organiser and an address that came through here. Otherwise the header
  // has the event name alone.
  const logoAddress = toSafeAddress(organiser?.logoUrl);
  return (
    <section
      style={{
        width,
        height,
        padding,
        boxSizing: "border-box",
        overflow: "hidden",
        display: "flex",
        flexDirection: "column",
        justifyContent: "space-between",
        background: "#fff",
        color: "#111",
        breakAfter: "page",
      }}
    >
      <header style={{ ...row, alignItems: "center" }}>
        <p style={text}>{eventName}</p>
        {organiser && logoAddress && (
          <img src={logoAddress} alt={labels.logoAlt(organiser.name)} style={{ height: logo, maxWidth: "40%" }} />
        )}
      </header>
      <p style={{ margin: 0, fontWeight: 700, fontSize: `${name}pt`, lineHeight: 1.1, overflowWrap: "anywhere" }}>
        {personName || labels.guest}
      </p>
      <footer style={row}>
        <div style={{ minWidth: 0 }}>
          {answer && <p style={text}>{answer}</p>}
          <p style={text}>{ticketTypeName}</p>
        </div>
        <DrawnQrCode drawing={drawing} size={qr} padding="none" ariaLabel={labels.qrLabel} />
      </footer>
    </section>
  );
}
