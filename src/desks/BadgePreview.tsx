/*
 * Renders a sample badge through the badge document hook and shrinks the resulting page with CSS.
 * The chosen size goes both to the document and to the paper measurements, so the frame fits the
 * page.
 */
import type { RegistrationView } from "./registration-setup";
import { badgePaper } from "./registration/badge-document";
import { useRegistrationBadgeDocument } from "./registration/useRegistrationBadgeDocument";
import { useRegistrationLabels } from "./useRegistrationLabels";

interface BadgePreviewProps {
  size: string;
  look: RegistrationView["look"];
  /** What stands for a guest's answer. */
  answer?: string;
}

/** How the badges will look, at half their size. */
export function BadgePreview({ size, look, answer = "" }: BadgePreviewProps) {
  const { t } = useRegistrationLabels();
  const guest = { personName: null, ticketTypeName: "", printNumber: 1, code: "preview" };
  const { page } = useRegistrationBadgeDocument({ ...guest, ...look, size, answer });
  const [width, height] = badgePaper({ size }).split(" ");
  // A transform does not change the room an element takes up, so the outer box gets half the width
  // and height itself and clips the rest. Scaling from the top left corner keeps the badge inside
  // it.
  return (
    <figure className="tw:flex tw:flex-col tw:gap-2">
      <figcaption className="tw:font-medium">{t("setup.preview")}</figcaption>
      <div
        className="tw:overflow-hidden tw:rounded-control tw:ring-1 tw:ring-line"
        style={{ width: `calc(${width} / 2)`, height: `calc(${height} / 2)` }}
      >
        <div
          style={{ transform: "scale(0.5)", transformOrigin: "0 0", width, height, fontFamily: "Arial, sans-serif" }}
        >
          {page}
        </div>
      </div>
    </figure>
  );
}
