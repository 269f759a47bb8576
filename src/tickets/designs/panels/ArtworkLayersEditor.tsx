/*
 * Edits the list of artwork layers on a ticket design and offers ways to add more. The layers
 * belong to the parent: the editor changes nothing itself, but reports each edit, move or removal
 * by the layer's index. New layers come from the adder below the list, which hands over just an
 * image address, whether uploaded, typed or the brand logo's. Once the list reaches
 * `LIMITS.layers`, a note takes the adder's place.
 */
import { useId, useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { isComposingKey } from "@/kit/browser/composing";
import { FormControl } from "@/kit/form/FormControl";
import { Input } from "@/kit/inputs/Input";
import { BRAND_LOGO, isWebAddress, LIMITS, PAGE_SIZES, type ArtworkLayer, type PageSize } from "../design-document";
import { DesignChoiceField, DesignNumberField, FieldGrid } from "./design-fields";
import { DesignImageField, ImageUploader } from "./DesignImageField";
import { ListItem } from "./ListItem";

interface Props {
  layers: ArtworkLayer[];
  pageSize: PageSize;
  onAdd: (src: string) => void;
  onChange: (index: number, change: Partial<ArtworkLayer>) => void;
  onMove: (index: number, step: -1 | 1) => void;
  onRemove: (index: number) => void;
}

export function ArtworkLayersEditor({ layers, pageSize, onAdd, onChange, onMove, onRemove }: Props) {
  const { t } = useTranslation("ticketDesigner");
  // A page size without an entry in `PAGE_SIZES` is measured as A4, so the limits on x, y and
  // width below have numbers to work with.
  const page = PAGE_SIZES[pageSize] ?? PAGE_SIZES.A4;
  return (
    <>
      <p className="tw:text-sm tw:text-ink-soft">{t("artwork.intro")}</p>
      {layers.length > 0 && (
        <ol aria-label={t("artwork.listLabel")} className="tw:flex tw:flex-col tw:gap-2">
          {layers.map((layer, index) => {
            // Ties one field of this layer to a control: label, current value, and a change
            // holding just that field. For the third layer, `bind("x")` turns a new figure of 40
            // into `onChange(2, { x: 40 })`, and the parent has to merge that into the layer.
            const bind = <Name extends keyof ArtworkLayer>(name: Name) => ({
              label: t(`artwork.fields.${name}`),
              value: layer[name],
              onChange: (value: ArtworkLayer[Name]) => onChange(index, { [name]: value }),
            });
            // The key is the layer's id while the callbacks use its index, so after a move a row
            // keeps its own controls and their half-typed text, and the buttons still act on its
            // new place.
            return (
              <ListItem
                key={layer.id}
                name={t("artwork.layer", { number: index + 1 })}
                index={index}
                count={layers.length}
                onMove={(step) => onMove(index, step)}
                onRemove={() => onRemove(index)}
              >
                <FieldGrid>
                  <DesignImageField {...bind("src")} offerBrandLogo />
                  <DesignChoiceField<string>
                    {...bind("position")}
                    choices={{ front: t("artwork.front"), behind: t("artwork.behind") }}
                  />
                  <DesignNumberField {...bind("x")} min={0} max={page.width} unit={t("fields.mm")} />
                  <DesignNumberField {...bind("y")} min={0} max={page.height} unit={t("fields.mm")} />
                  <DesignNumberField {...bind("width")} min={5} max={page.width} unit={t("fields.mm")} />
                  <DesignNumberField {...bind("opacity")} min={5} max={100} step={5} unit="%" />
                </FieldGrid>
              </ListItem>
            );
          })}
        </ol>
      )}
      {layers.length < LIMITS.layers ? (
        <ArtworkAdder onAdd={onAdd} />
      ) : (
        <p className="tw:text-sm tw:text-ink-soft">{t("artwork.full", { max: LIMITS.layers })}</p>
      )}
    </>
  );
}

function ArtworkAdder({ onAdd }: Pick<Props, "onAdd">) {
  const { t } = useTranslation("ticketDesigner");
  const id = useId();
  const [address, setAddress] = useState("");
  const isValid = isWebAddress(address);
  // Doesn't check the address itself: the Enter handler and the disabled button both test
  // `isValid` first. Emptying the field afterwards makes it ready for another address and disables
  // the button again.
  function addAddress() {
    onAdd(address);
    setAddress("");
  }
  return (
    <>
      <FormControl label={t("artwork.add")} hint={t("artwork.addHint")}>
        <ImageUploader onChange={(src) => src && onAdd(src)} />
      </FormControl>
      <FormControl
        label={t("artwork.address")}
        htmlFor={id}
        error={!!address && !isValid && t("fields.imageAddressError")}
      >
        <div className="tw:flex tw:gap-2">
          <Input
            id={id}
            placeholder="https://"
            className="tw:grow"
            value={address}
            onChange={({ target }) => setAddress(target.value.trim())}
            onKeyDown={(event) => {
              // An Enter that belongs to text composition is left alone, because it confirms the
              // characters and not the address.
              if (event.key !== "Enter" || isComposingKey(event)) return;
              // Comes before the validity test, so that Enter on an unfinished address doesn't
              // submit a form around the field either.
              event.preventDefault();
              if (isValid) addAddress();
            }}
          />
          <Button variant="tertiary" disabled={!isValid} onClick={addAddress}>
            {t("artwork.addAddress")}
          </Button>
        </div>
      </FormControl>
      <Button variant="tertiary" size="sm" fitContent onClick={() => onAdd(BRAND_LOGO)}>
        {t("fields.useBrandLogo")}
      </Button>
    </>
  );
}
