/*
 * Frames the set-up pages with one title, used for the document and the heading alike. The
 * data-walkthrough mark sits around the children, giving the walkthrough an element to find
 * whatever they show.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useDocumentTitle } from "@/kernel/document-title";
import { AuthLayout } from "../AuthLayout";

export function OrganiserSetupLayout({ children }: { children: ReactNode }) {
  const { t } = useTranslation("auth");
  useDocumentTitle(t("organiserSetup.title"));
  return (
    <AuthLayout className="sign-up-layout" title={t("organiserSetup.title")} subtitle={t("organiserSetup.subtitle")}>
      <div data-walkthrough="organiser-setup-review" className="tw:flex tw:flex-col tw:gap-4">
        {children}
      </div>
    </AuthLayout>
  );
}
