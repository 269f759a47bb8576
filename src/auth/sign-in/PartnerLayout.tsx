/*
 * Puts the partner's logo and name above the sign-in content it is given. `isVlDomain` picks the
 * first brand, and without it the second one is taken unasked, so the choice to show a partner's
 * page at all has to be made before this.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { asset } from "@/kernel/asset";
import { getWhiteLabelConfig } from "@/kernel/frame/white-label";
import { useAppSelector } from "@/kernel/store/store";
import { AuthLayout } from "../AuthLayout";

/** The sign-in frame under the mark of the white-label partner whose domain this is. */
export function PartnerLayout({ title, children }: { title: string; children: ReactNode }) {
  const { t } = useTranslation("auth");
  const isVlDomain = useAppSelector((state) => state.shared.isVlDomain);
  // The second logo comes from the white-label settings, where any step may be absent; then the
  // name stands without a picture.
  const { name, logo } = isVlDomain
    ? { name: "Velmora", logo: "/resources/images/vl-logo.svg" }
    : { name: "Quillhaven", logo: getWhiteLabelConfig()["*"]?.appearance?.assets?.headerLogo };
  return (
    <AuthLayout
      title={title}
      logo={
        <div className="tw:flex tw:flex-col tw:items-center tw:gap-2">
          {logo && <img src={asset(logo)} alt="" className="tw:h-12" />}
          <p className="tw:text-xl tw:font-semibold">{name}</p>
          <p className="tw:text-center tw:text-2xs tw:tracking-widest tw:text-ink-soft">
            {t("vl.poweredBy")}
            <b className="tw:block">KESTRUNE</b>
          </p>
        </div>
      }
    >
      {children}
    </AuthLayout>
  );
}
