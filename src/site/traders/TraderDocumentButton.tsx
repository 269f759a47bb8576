import { buildApiAddress } from "@/kernel/api/address";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer, record, text } from "@/kernel/api/record";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { toSecureWebAddress } from "@/kit/values/web-address";
import { useVendorLabels } from "../useTraderLabels";

interface TraderDocumentButtonProps {
  eventId: string;
  traderId: string;
  /** Such as "certificate". */
  kind: string;
  id: string;
  label: string;
}

/** Files open only over a secure connection, or from the API's own address. */
const isOpenable = (address: string): boolean =>
  !!toSecureWebAddress(address) ||
  URL.parse(address)?.origin === new URL(buildApiAddress("/"), window.location.href).origin;

/** Opens a file that a trader has sent, at an address which soon ends. */
export function TraderDocumentButton({ eventId, traderId, kind, id, label }: TraderDocumentButtonProps) {
  const { errorMessage } = useVendorLabels();
  const open = useWrite({
    async write() {
      const path = `event/${eventId}/sales-vendors/${traderId}/documents/${kind}/${id}`;
      const { url } = readAnswer(record({ url: text }), await apiClient.get(path));
      if (isOpenable(url)) window.location.assign(url);
    },
    failure: errorMessage,
  });
  return (
    <Button size="sm" variant="tertiary" isLoading={open.isPending} onClick={() => open.start()}>
      {label}
    </Button>
  );
}
