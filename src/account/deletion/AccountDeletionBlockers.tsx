/*
 * Lists in one notice what keeps an account from being deleted, in the order given. Two codes have
 * texts of their own, one of them with links to the teams of the brands concerned. Any other code
 * shows the message that came with it, so a code that is new to this component still gets a text.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { AuthNotice } from "@/auth/AuthNotice";
import type { DeletionBlocker } from "./deletion-service";

export function AccountDeletionBlockers({ blockers }: { blockers: readonly DeletionBlocker[] }) {
  const { t } = useTranslation("auth", { keyPrefix: "accountDeletion" });
  // A blocker has no id, so its position serves as the key.
  return (
    <AuthNotice iconName="warning">
      <p className="tw:font-semibold">{t("blockedTitle")}</p>
      {blockers.map(({ code, message, brands, moreBrands }, index) =>
        code === "only_brand_owner" ? (
          <div key={index}>
            <p>{t("blockers.onlyOwner")}</p>
            <ul className="tw:mt-1 tw:flex tw:list-disc tw:flex-col tw:gap-1 tw:pl-5">
              {brands?.map(({ id, name }) => (
                <li key={id}>
                  <Link to={`/brand/${encodeURIComponent(id)}/team`} className="tw:text-accent tw:underline">
                    {t("blockers.brandTeamLink", { brand: name })}
                  </Link>
                </li>
              ))}
              {moreBrands && <li>{t("blockers.moreBrands")}</li>}
            </ul>
          </div>
        ) : (
          <p key={index}>{code === "kestrune_team_account" ? t("blockers.teamAccount") : message}</p>
        ),
      )}
    </AuthNotice>
  );
}
