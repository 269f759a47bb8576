/*
 * Shows a dialog for connecting a brand to a marketing provider by typed credentials. The
 * provider's keyFields shape the whole form: they give the initial values, the inputs and the
 * names under which the values are sent. Submitting runs the write, which cleans the values and
 * passes them on, and then refreshes the brand's connections.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { TextField } from "@/kit/form/TextField";
import { toWebAddress } from "@/kit/values/web-address";
import { connectionsPath, MarketingConnectionsApi, type MarketingProvider } from "./marketing-connections";

interface Props {
  brandId: string;
  provider: MarketingProvider;
  onClose: () => void;
}

export function ApiKeyConnectModal({ brandId, provider, onClose }: Props) {
  const { t } = useTranslation("marketingPlatform", { keyPrefix: "connect" });
  const named = { provider: provider.displayName };
  const connect = useWrite({
    write(typed: Record<string, string>, attempt) {
      // Values are trimmed and blank ones left out, so an optional field that wasn't filled in
      // isn't sent at all: { key: " abc ", account: " " } becomes { key: "abc" }.
      const given = Object.entries(typed).flatMap(([name, value]) => (value.trim() ? [[name, value.trim()]] : []));
      return MarketingConnectionsApi.connectWithCredentials(
        brandId,
        provider.provider,
        Object.fromEntries(given),
        attempt,
      );
    },
    refreshes: { path: connectionsPath(brandId) },
    success: t("success", named),
    failure: t("failed", named),
  });
  return (
    <FormDialog
      title={t("title", named)}
      initialValues={Object.fromEntries(provider.keyFields.map(({ name }) => [name, ""]))}
      draftName={false}
      submitLabel={connect.isPending ? t("verifying", named) : t("submit")}
      onSubmit={connect}
      onClose={onClose}
    >
      <p className="tw:text-ink-soft">{t("intro", named)}</p>
      {provider.keyFields.map(({ name, label, required, secret, helpUrl }, index) => {
        // The link is shown only if the provider's help address yields a web address; otherwise
        // the field has no hint.
        const help = toWebAddress(helpUrl);
        return (
          <TextField
            key={name}
            name={name}
            label={label || name}
            type={secret ? "password" : "text"}
            required={required && t("fieldRequired")}
            disabled={connect.isPending}
            isFirst={index === 0}
            hint={
              help && (
                <a href={help} target="_blank" rel="noreferrer" className="tw:link">
                  {t("whereToFind", named)}
                </a>
              )
            }
          />
        );
      })}
      <p className="tw:text-sm tw:text-ink-soft">{t("credentialsPrivacy")}</p>
    </FormDialog>
  );
}
