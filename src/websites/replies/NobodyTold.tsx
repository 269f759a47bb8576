import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import type { PanelProps } from "../editor/panels";

/** While a website has no address for them, replies wait until somebody looks. */
export function NobodyTold({ site, goTo }: Pick<PanelProps, "site" | "goTo">) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "submissions" });
  if (site.settings.notify_email) return null;
  return (
    <Callout iconName="warning">
      <p>{t("nobodyTold")}</p>
      <Button variant="tertiary" size="sm" onClick={() => goTo("settings")}>
        {t("openSettings")}
      </Button>
    </Callout>
  );
}
