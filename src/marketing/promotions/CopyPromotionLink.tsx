/*
 * Renders a clipboard button for a promotion code's public link, built from the open event, the
 * code and the configured address template.
 */
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Clipboard } from "@/kit/actions/Clipboard";
import { labelled } from "@/kit/values/labelled";
import { getPromotionConfig, promotionUrlOf } from "./promotion-facts";

/**
 * The label includes the code, so that several of these buttons can be told apart.
 */
export function CopyPromotionLink({ code }: { code: string }) {
  const { t } = useTranslation("events", { keyPrefix: "promotions" });
  return (
    <Clipboard
      text={promotionUrlOf(useOpenEvent(), code, getPromotionConfig().urlTemplate)}
      iconName="link"
      iconSize={14}
      placement="top"
      tooltipText={t("copyPromotionLink")}
      ariaLabel={labelled(t("copyPromotionLink"), code)}
    />
  );
}
