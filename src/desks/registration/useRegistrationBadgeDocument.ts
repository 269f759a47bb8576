import { useQuery } from "@tanstack/react-query";
import { holdsSecret } from "@/kernel/cache/query-options";
import { drawQrCode } from "@/kit/display/QrCode";
import type { RegistrationBadge } from "../transport/registration-transport";
import { useRegistrationLabels } from "../useRegistrationLabels";

/** The badge as it will be on paper, once its code is drawn. */
export function useRegistrationBadgeDocument(badge: RegistrationBadge) {
  const { t } = useRegistrationLabels();
  const drawn = useQuery({
    queryKey: ["registration-badge", badge.code],
    async queryFn() {
      const [{ buildRegistrationBadgeDocument }, drawing] = await Promise.all([
        import("./badge-document"),
        badge.code ? drawQrCode(badge.code) : undefined,
      ]);
      return { build: buildRegistrationBadgeDocument, drawing };
    },
    ...holdsSecret,
  });
  const { build, drawing } = drawn.data ?? {};
  const labels = {
    qrLabel: t("badge.qrLabel"),
    guest: t("badge.guest"),
    logoAlt: (organiser: string) => t("badge.logoAlt", { organiser }),
  };
  return { ...drawn, page: build?.({ ...badge, drawing }, labels) };
}
