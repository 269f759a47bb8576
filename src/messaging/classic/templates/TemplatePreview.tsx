/*
 * Loads a template's HTML through contentOf, which may have to fetch it, and shows it in an
 * EmailFrame once it has arrived.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { LoadState } from "@/kit/status/LoadState";
import type { EmailTemplate } from "../../email-template-service";
import { EmailFrame } from "../EmailFrame";
import { contentOf } from "./template-writes";

export function TemplatePreview({ template }: { template: EmailTemplate }) {
  const { t } = useTranslation("marketing", { keyPrefix: "emailTemplates" });
  // The whole template is part of the key, so an edited one loads afresh.
  const content = useQuery({ queryKey: ["email-template-content", template], queryFn: () => contentOf(template) });
  return (
    <LoadState of={content} failedTitle={t("contentFailed")}>
      {(html) => <EmailFrame html={html} />}
    </LoadState>
  );
}
