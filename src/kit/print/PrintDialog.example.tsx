/*
 * Shows the print dialog in use: a button mounts it with a sheet that is built once, when the
 * module loads.
 */
import { useState } from "react";
import { Button } from "../actions/Button";
import { buildPrintableSheet } from "./printable-sheet";
import { PrintDialog } from "./PrintDialog";

const sheet = buildPrintableSheet({
  title: "Pick list",
  subtitle: "Lantern Nights",
  quantityLabel: "Quantity",
  itemLabel: "Item",
  detailLabel: "Orders",
  emptyLabel: "Nothing to get ready",
  groups: [
    {
      heading: "Friday · Gate A",
      rows: [
        { quantity: 12, name: "Radio", detail: "41 Security, 44 Stewards" },
        { quantity: 4, name: "Folding table" },
      ],
    },
  ],
});

/**
 * The dialog is mounted only while open, so its state starts afresh each time and closing needs
 * nothing more than the flag.
 */
export default function PrintDialogExample() {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Button onClick={() => setOpen(true)}>Print the pick list</Button>
      {isOpen && <PrintDialog title="Pick list" page={sheet} onClose={() => setOpen(false)} />}
    </>
  );
}
