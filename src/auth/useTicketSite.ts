import { appConfig } from "@/kernel/config";
import { useAppSelector } from "@/kernel/store/store";

/** Where this domain's visitors buy tickets. */
export const useTicketSite = (): string =>
  useAppSelector(({ shared }) => (shared.isVlDomain ? appConfig.VL_CONSUMER : appConfig.API_CONSUMER));
