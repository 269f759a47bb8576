import { useLayoutEffect } from "react";
import { useTranslation } from "react-i18next";
import { leaveAccountLinkResult } from "../account-link";

/** Where an outside service returns to in its pop-up window. */
export function ZoomResponseComponent() {
  const { t } = useTranslation();
  useLayoutEffect(() => {
    if (leaveAccountLinkResult(location.search)) window.close();
  }, []);
  return (
    <div className="tw:m-6 tw:h-3 tw:rounded-full tw:bg-sunken">
      <h1 className="tw:sr-only">{t("loading")}</h1>
    </div>
  );
}
