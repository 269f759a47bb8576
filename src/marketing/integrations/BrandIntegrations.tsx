/*
 * Shows a card for each tool that is set up by a single setting of the brand, where an empty
 * setting means the tool is off. A card reads its setting from the brand by name and edits it as a
 * draft, which useServerDraft keeps apart from the saved value. Saving and turning off go through
 * the same write, the latter with an empty text. After a success the draft's hook is told which
 * value was saved.
 */
import { useId, useState, type FormEvent } from "react";
import { useTranslation } from "react-i18next";
import { readRecord, readText } from "@/kernel/api/loose-values";
import type { Brand } from "@/kernel/brands/brand";
import { UPDATE_BRAND } from "@/kernel/brands/brand-actions";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { FormControl } from "@/kit/form/FormControl";
import { Input } from "@/kit/inputs/Input";
import { Card } from "@/kit/layout/Card";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { Callout } from "@/kit/status/Callout";
import { toSecureWebAddress } from "@/kit/values/web-address";
import { ConnectionStatus } from "./ProviderCard";
import { useServerDraft } from "./useServerDraft";

/** The tools that need no more than one of the brand's settings. */
export function BrandIntegrations({ brand }: { brand: Brand }) {
  const { t } = useTranslation("marketingPlatform", { keyPrefix: "brandIntegrations" });
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <SectionHeader level={2} title={t("groupTitle")} subtitle={t("groupSubtitle")} />
      <div className="tw:grid tw:grid-cols-1 tw:gap-4 tw:lg:grid-cols-2">
        <BrandIntegration brand={brand} tool="laylo" setting="layloWebhookUrl" isSecretLink />
        <BrandIntegration brand={brand} tool="hive" setting="hiveBrandId" />
      </div>
    </div>
  );
}

interface Props {
  brand: Brand;
  tool: string;
  setting: string;
  isSecretLink?: boolean;
}

function BrandIntegration({ brand, tool, setting, isSecretLink }: Props) {
  const { t } = useTranslation("marketingPlatform");
  // Texts that differ by tool are looked up under its name, so another tool needs its own set of
  // them.
  const own = (key: string) => t(`brandIntegrations.${tool}.${key}`);
  const name = own("title");
  const id = useId();
  // A setting that is missing or can't be read becomes an empty text, which the card treats as
  // turned off.
  const saved = readText(readRecord(brand)[setting]) ?? "";
  const { draft, setDraft, serverChanged, loadLatest, markSaved } = useServerDraft(saved);
  // A secret link starts out masked; other settings are readable from the start and get no button
  // to hide them.
  const [isShown, setShown] = useState(!isSecretLink);
  // Holds the text that was refused, not just a flag. The error shows while the draft equals it,
  // so it goes away with the next edit without being reset.
  const [refused, setRefused] = useState<string>();

  const save = useWrite({
    write: (value: string) => UPDATE_BRAND(brand.id, { [setting]: value }),
    // This is the trimmed value that was sent, which may differ from what stands in the field.
    onSuccess: (_, value) => markSaved(value),
    success: (_, value) => t(value ? "brandIntegration.saved" : "brandIntegration.turnedOff", { name }),
    failure: isSecretLink ? t("manage.saveFailed") : own("saveFailed"),
    // Only an empty value asks for confirmation. That covers both the button for turning off and a
    // field that was cleared and then saved.
    confirm: (value) =>
      value
        ? undefined
        : {
            title: t("brandIntegration.turnOffConfirmTitle", { name }),
            message: t("brandIntegration.turnOffConfirmMessage", { name }),
            confirmLabel: t("brandIntegration.turnOff"),
            tone: "danger",
          },
  });
  function submit(event: FormEvent) {
    event.preventDefault();
    const value = draft.trim();
    // An empty value skips the check of the address, since it turns the tool off. The draft is
    // stored untrimmed because the error compares it with the field as typed: " abc " is refused
    // as " abc ", not as "abc".
    if (isSecretLink && value && !toSecureWebAddress(value)) setRefused(draft);
    else save.start(value);
  }

  return (
    <Card
      title={name}
      aria-label={name}
      rightAction={<ConnectionStatus status={saved ? "connected" : undefined} />}
      contentClassName="tw:flex tw:flex-col tw:gap-3"
    >
      <p className="tw:text-ink-soft">{own("description")}</p>
      <form method="post" className="tw:flex tw:flex-col tw:gap-3" onSubmit={submit}>
        <FormControl
          label={own("fieldLabel")}
          htmlFor={id}
          hint={own("helpNote")}
          error={refused === draft && own("saveFailed")}
        >
          <Input
            id={id}
            type={isShown ? "text" : "password"}
            autoComplete="off"
            placeholder={isSecretLink ? own("placeholder") : undefined}
            value={draft}
            onChange={({ target }) => setDraft(target.value)}
          />
        </FormControl>
        {serverChanged && (
          <Callout role="alert" iconName="warning">
            <p>{t("brandIntegration.updatedElsewhere")}</p>
            <Button variant="tertiary" size="xs" fitContent onClick={loadLatest}>
              {t("brandIntegration.loadLatest")}
            </Button>
          </Callout>
        )}
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          <Button
            type="submit"
            variant="tertiary"
            fitContent
            disabled={draft.trim() === saved}
            isLoading={save.isPending}
          >
            {t("common:save")}
          </Button>
          {isSecretLink && draft && (
            <Button variant="tertiary" fitContent onClick={() => setShown(!isShown)}>
              {t(isShown ? "brandIntegration.hide" : "brandIntegration.reveal")}
            </Button>
          )}
          {saved && (
            <Button variant="secondary" fitContent onClick={() => save.start("")}>
              {t("brandIntegration.turnOff")}
            </Button>
          )}
        </div>
      </form>
      {save.dialog}
    </Card>
  );
}
