/*
 * Draws a badge's code through a cached query, then builds the paper document from the badge, the
 * drawing and the translated labels. Callers get it as `page` beside the query's own state.
 */
import { useQuery } from "@tanstack/react-query";
import { holdsSecret } from "@/kernel/cache/query-options";
import { drawQrCode } from "@/kit/display/QrCode";
import type { RegistrationBadge } from "../transport/registration-transport";
import { useRegistrationLabels } from "../useRegistrationLabels";
import { buildRegistrationBadgeDocument } from "./badge-document";

/** The badge as it will be on paper, once its code is drawn. */
export function useRegistrationBadgeDocument(badge: RegistrationBadge) {
  const { t } = useRegistrationLabels();
  const drawn = useQuery({
    queryKey: ["registration-badge", badge.code],
    // A query function may not resolve to undefined, so the drawing is wrapped: a badge without a
    // code still yields data, and therefore a page.
    queryFn: async () => ({ drawing: badge.code ? await drawQrCode(badge.code) : undefined }),
    ...holdsSecret,
  });
  const labels = {
    qrLabel: t("badge.qrLabel"),
    guest: t("badge.guest"),
    logoAlt: (organiser: string) => t("badge.logoAlt", { organiser }),
  };
  return { ...drawn, page: drawn.data && buildRegistrationBadgeDocument({ ...badge, ...drawn.data }, labels) };
}
