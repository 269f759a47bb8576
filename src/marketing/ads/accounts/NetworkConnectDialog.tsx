/*
 * Connects a network from details that the user types in: an account id, an access token and an
 * optional name. FormDialog collects the values and hands them to the write, which posts them to
 * the network's connect path and names the accounts list as what to refresh.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { toSnakeCase } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { TextField } from "@/kit/form/TextField";
import type { AdNetworkDescriptor } from "../ads-records";
import { adsPath } from "../ads-service";

/**
 * The keys must match the name of each TextField below, and the type of the write's details is
 * taken from here too.
 */
const EMPTY = { name: "", externalAccountId: "", accessToken: "" };

interface Props {
  brandId: string;
  network: AdNetworkDescriptor;
  onClose: () => void;
}

/**
 * From here on network is the name for people, used in the texts, and key is the identifier that
 * goes into the path.
 */
export function NetworkConnectDialog({ brandId, network: { network: key, displayName: network }, onClose }: Props) {
  const { t } = useTranslation("ads");
  const connect = useWrite({
    write: (details: typeof EMPTY, attempt) =>
      apiClient.post(adsPath(brandId, `networks/${key}/connect`), toSnakeCase(details), attempt),
    refreshes: { path: adsPath(brandId, "accounts") },
    success: t("accounts.oauthResult.connected", { network }),
    failure: t("accounts.oauthResult.error", { network }),
  });
  return (
    <FormDialog
      title={t("connect.title", { network })}
      submitLabel={t("accounts.connect")}
      initialValues={EMPTY}
      draftName={false}
      onSubmit={connect}
      onClose={onClose}
    >
      <TextField name="externalAccountId" label={t("connect.accountId")} required isFirst />
      <TextField
        name="accessToken"
        label={t("connect.token")}
        hint={t("connect.tokenHint", { network })}
        type="password"
        required
      />
      <TextField name="name" label={t("connect.name")} />
    </FormDialog>
  );
}
