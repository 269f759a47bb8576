/*
 * Gives the design library a write that makes one design the brand's default, refreshes the data
 * under that brandId and names the design on success.
 */
import { useTranslation } from "react-i18next";
import { useWrite } from "@/kernel/form/useWrite";
import { makeDefaultDesign, type TicketDesign } from "../ticket-design-service";

export function useMakeDefault(brandId: string) {
  const { t } = useTranslation("ticketDesigner", { keyPrefix: "library" });
  return useWrite({
    write: (design: TicketDesign) => makeDefaultDesign(brandId, design.id),
    refreshes: { brandId },
    success: (_, { name }) => t("madeDefault", { name }),
    failure: t("failed"),
  });
}
