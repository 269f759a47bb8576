import type { ReactNode } from "react";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";

/** Leads from an entry to its list, and from that to all lists. */
export const BackButton = ({ onClick, children }: { onClick: () => unknown; children: ReactNode }) => (
  <Button
    variant="transparent"
    size="fit-compact"
    fitContent
    startIcon={<Icon name="chevron-left" size={16} />}
    onClick={onClick}
  >
    {children}
  </Button>
);
