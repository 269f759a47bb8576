/*
 * Runs the seat-map creator in an iframe and passes messages both ways. When the frame has loaded,
 * the drawing and its picture go out as JSON text. What comes back is matched against the frame's
 * origin and window, then handed to the parent's callbacks, which hold the values; nothing of the
 * drawing is kept here.
 */
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { appConfig } from "@/kernel/config";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { ModalLayer } from "@/kit/dialogs/ModalLayer";
import { readCreatorMessage } from "./creator-messages";

interface SeatMapCreatorFrameProps {
  data: unknown;
  image: string | null;
  onDataChange: (data: unknown) => void;
  onImageChange: (image: string | null) => void;
  /** Leaves with what the creator has sent so far. */
  onClose: () => void;
  onCancel: () => void;
}

/** The seat-map creator, a separate web tool, over the whole window. */
export function SeatMapCreatorFrame(props: SeatMapCreatorFrameProps) {
  const { data, image, onDataChange, onImageChange, onClose, onCancel } = props;
  const { t } = useTranslation("events");
  const frame = useRef<HTMLIFrameElement>(null);
  const [isLoaded, setLoaded] = useState(false);
  // The host may be a relative address, which resolves against the current page. The same origin
  // limits who can receive the map and whose messages are heard.
  const { href, origin } = new URL(appConfig.SEAT_MAP_CREATOR_HOST, location.href);

  // An effect event sees the latest callbacks, although the listener is added once.
  const hear = useEffectEvent((event: MessageEvent) => {
    const message = readCreatorMessage(event, { origin, window: frame.current?.contentWindow });
    if (!message) return;
    if (message.type === "EXIT") return onCancel();
    if (message.type === "SEND_IMAGE") return onImageChange(message.image);
    // Both remaining types carry a drawing. It must reach the parent before onClose, or the last
    // changes would be missing from what the parent keeps.
    onDataChange(message.data);
    if (message.type === "SAVE_AND_EXIT") onClose();
  });
  useEffect(() => {
    const listener = (event: MessageEvent) => hear(event);
    window.addEventListener("message", listener);
    return () => window.removeEventListener("message", listener);
  }, []);

  // Waits for the load event, as a message posted earlier would find no listener in the creator's
  // page.
  function sendMap() {
    frame.current?.contentWindow?.postMessage(JSON.stringify({ type: "SEND_DATA", data, image }), origin);
    setLoaded(true);
  }

  return (
    <ModalLayer
      isOpen
      onClose={onClose}
      shouldCloseOnOverlayClick={false}
      aria-label={t("ticket.seatMap.creator")}
      className="tw:flex tw:flex-col tw:items-end tw:bg-white/75 tw:backdrop-blur-sm"
    >
      {/* The way out of a creator that doesn't answer. */}
      <Button variant="ghost" size="xs" className="tw:m-1" endIcon={<Icon name="cross" size={14} />} onClick={onClose}>
        {t("common:close")}
      </Button>
      {!isLoaded && <LoadingBar className="tw:pointer-events-none tw:absolute tw:inset-0" />}
      <iframe
        ref={frame}
        id="seat_map_view"
        title="seat_map_view"
        src={href}
        onLoad={sendMap}
        className="tw:w-full tw:grow tw:border-0"
      />
    </ModalLayer>
  );
}
