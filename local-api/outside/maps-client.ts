/**
 * Draws a small stand-alone map in the browser and installs it as google.maps, with the Map and
 * AdvancedMarkerElement classes that a page expects there. Positions are projected once into the
 * units of the country outlines; centre and view are kept in those units, and scale turns them
 * into pixels. Changes of zoom, kind or camera end in settle, which redraws and then fires idle,
 * whereas dragging redraws alone until the pointer is let go. Markers are HTML elements above the
 * canvas, registered with their map so that each drawing moves them along.
 */
type LatLng = { lat: number; lng: number };
type Bounds = Record<"north" | "east" | "south" | "west", number>;

interface MapOptions {
  center: LatLng;
  zoom: number;
  maxZoom?: number;
  mapTypeId?: string;
  gestureHandling?: string;
}

export interface Atlas {
  /** The width of the world in the outlines' units. */
  size: number;
  /**
   * The box is left, top, right and bottom in the outline's units, the order in which draw
   * compares it with the view.
   */
  countries: { outline: string; box: number[] }[];
  cities: (LatLng & { name: string })[];
}

/** Runs in the browser, where it is sent as text: it can use nothing from outside its own body. */
export function installMaps({ size, countries, cities }: Atlas): void {
  const { PI, log, tan, atan, sinh, min, max } = Math;
  const shapes = countries.map(({ outline, box }) => ({ path: new Path2D(outline), box }));
  // The Web Mercator projection, with y growing southwards: latitude 0 and longitude 0 land at the
  // middle, size / 2 each way. The square ends at about 85.05 degrees north and south.
  const project = ({ lat, lng }: LatLng) => ({
    x: (lng / 360 + 0.5) * size,
    y: (0.5 - log(tan(PI / 4 + (lat * PI) / 360)) / 2 / PI) * size,
  });
  // Undoes the projection of y; getBounds needs it to turn the view's edges back into degrees.
  const latAt = (y: number) => (atan(sinh(PI * (1 - (2 * y) / size))) * 180) / PI;
  const lngAt = (x: number) => (x / size - 0.5) * 360;

  function add<Tag extends keyof HTMLElementTagNameMap>(parent: HTMLElement, tag: Tag, style: string) {
    const element = parent.appendChild(document.createElement(tag));
    element.style.cssText = style;
    return element;
  }

  class PlainMap {
    pane: HTMLElement;
    canvas: HTMLCanvasElement;
    centre: { x: number; y: number };
    zoom: number;
    maxZoom: number;
    markers = new Set<Marker>();
    kind: string;
    events = new EventTarget();

    constructor(box: HTMLElement, { center, zoom, maxZoom = 22, mapTypeId = "roadmap", gestureHandling }: MapOptions) {
      this.pane = add(box, "div", "position:relative;height:100%;overflow:clip;background:#dde8f0;user-select:none");
      this.canvas = add(this.pane, "canvas", "position:absolute;width:100%;height:100%;cursor:grab;touch-action:pan-y");
      this.centre = project(center);
      this.zoom = zoom;
      this.maxZoom = maxZoom;
      this.kind = mapTypeId;
      // Observing a pane that has a size reports it once by itself, after the constructor has
      // returned. That gives the first drawing, and an idle event that listeners added right after
      // construction still hear.
      new ResizeObserver(() => this.settle()).observe(this.pane);
      // Such a map gets neither buttons nor pointer handlers, but can still be moved by its
      // methods.
      if (gestureHandling === "none") return;

      const controls = add(this.pane, "div", "position:absolute;right:10px;bottom:10px;z-index:2;display:grid;gap:4px");
      for (const step of [1, -1]) {
        const look = "width:32px;height:32px;border:1px solid #cbc7bd;border-radius:6px;background:#fff;font-size:18px";
        const button = add(controls, "button", look);
        button.textContent = step > 0 ? "+" : "−";
        button.ariaLabel = step > 0 ? "Zoom in" : "Zoom out";
        button.onclick = () => this.setZoom(this.zoom + step);
      }
      this.canvas.ondblclick = () => this.setZoom(this.zoom + 1);
      // With the pointer captured, a drag goes on when it leaves the canvas; losing the capture
      // marks its end.
      this.canvas.onpointerdown = ({ pointerId }) => this.canvas.setPointerCapture(pointerId);
      this.canvas.onlostpointercapture = () => this.settle();
      this.canvas.onpointermove = ({ pointerId, movementX, movementY }) => {
        if (!this.canvas.hasPointerCapture(pointerId)) return;
        // Dragging to the right moves the centre to the left, hence the minus. The centre is held
        // within the world, though the view around it may reach beyond.
        const moved = (from: number, by: number) => min(size, max(0, from - by / this.scale));
        this.centre = { x: moved(this.centre.x, movementX), y: moved(this.centre.y, movementY) };
        this.draw();
      };
    }

    get scale() {
      // Pixels per outline unit. The world is 256 pixels wide at zoom 0 and doubles with each
      // level: with a size of 1000, zoom 2 gives 1024 / 1000 = 1.024.
      return (256 * 2 ** this.zoom) / size;
    }
    get view() {
      const [width, height] = [this.pane.clientWidth / this.scale, this.pane.clientHeight / this.scale];
      const [left, top] = [this.centre.x - width / 2, this.centre.y - height / 2];
      return { left, top, right: left + width, bottom: top + height };
    }
    pixelOf(position: LatLng) {
      const [{ x, y }, { left, top }] = [project(position), this.view];
      return { x: (x - left) * this.scale, y: (y - top) * this.scale };
    }

    addListener(name: string, listener: () => void) {
      this.events.addEventListener(name, listener);
    }
    getZoom() {
      return this.zoom;
    }
    setZoom(zoom: number) {
      this.zoom = min(this.maxZoom, max(0, zoom));
      this.settle();
    }
    setMapTypeId(kind: string) {
      this.kind = kind;
      this.settle();
    }
    /**
     * The centre is set first, because setZoom already draws and fires idle.
     */
    moveCamera({ center, zoom }: { center: LatLng; zoom: number }) {
      this.centre = project(center);
      this.setZoom(zoom);
    }
    getBounds() {
      const { left, top, right, bottom } = this.view;
      // Worked out now, so toJSON keeps giving the bounds of this moment after the map has moved.
      // A view wider than the world is cut at 180 degrees.
      const bounds = {
        north: latAt(top),
        south: latAt(bottom),
        west: max(-180, lngAt(left)),
        east: min(180, lngAt(right)),
      };
      return { toJSON: (): Bounds => bounds };
    }
    /**
     * North-west is the top left corner, since y grows southwards. Rounding the zoom down keeps
     * the whole box visible: with a size of 1000, a box 100 units wide and 600 pixels of room, the
     * scale is 6, log2(6000 / 256) is about 4.55, and zoom 4 is taken. A single point gives an
     * infinite scale, which setZoom cuts to maxZoom.
     */
    fitBounds({ north, east, south, west }: Bounds, padding = 0) {
      const [from, to] = [project({ lat: north, lng: west }), project({ lat: south, lng: east })];
      // At least 1, so padding larger than the pane can't make the scale negative.
      const room = (pixels: number) => max(1, pixels - 2 * padding);
      const scale = min(room(this.pane.clientWidth) / (to.x - from.x), room(this.pane.clientHeight) / (to.y - from.y));
      this.centre = { x: (from.x + to.x) / 2, y: (from.y + to.y) / 2 };
      this.setZoom(Math.floor(Math.log2((scale * size) / 256)));
    }

    settle() {
      this.draw();
      this.events.dispatchEvent(new Event("idle"));
    }
    draw() {
      const { canvas, pane, scale, view } = this;
      // Setting the size also clears the canvas and resets its transform, so nothing else has to
      // wipe the last drawing. The factor keeps lines sharp on dense screens.
      canvas.width = pane.clientWidth * devicePixelRatio;
      canvas.height = pane.clientHeight * devicePixelRatio;
      const pen = canvas.getContext("2d")!;
      pen.scale(devicePixelRatio, devicePixelRatio);
      pen.save();
      // From here to restore, the pen works in outline units, so the paths prepared once serve all
      // zooms. The line width is divided by the scale to stay one pixel.
      pen.transform(scale, 0, 0, scale, -view.left * scale, -view.top * scale);
      const land = this.kind === "satellite" ? "#6f7f5c" : "#fbfaf7";
      Object.assign(pen, { fillStyle: land, strokeStyle: "#c5c8c6", lineWidth: 1 / scale, lineJoin: "round" });
      for (const { path, box } of shapes) {
        // Skips countries that lie wholly outside the view.
        if (box[0]! > view.right || box[1]! > view.bottom || box[2]! < view.left || box[3]! < view.top) continue;
        pen.fill(path);
        pen.stroke(path);
      }
      pen.restore();
      Object.assign(pen, { fillStyle: "#555a65", font: "12px system-ui", textAlign: "center" });
      for (const city of this.zoom > 6 ? cities : [])
        pen.fillText(city.name, this.pixelOf(city).x, this.pixelOf(city).y + 38);
      for (const marker of this.markers) marker.place();
    }
  }

  class Marker {
    owner: PlainMap;
    position: LatLng;
    element: HTMLElement;

    constructor({
      map,
      position,
      content,
      zIndex,
    }: {
      map: PlainMap;
      position: LatLng;
      content: Node;
      zIndex: number;
    }) {
      this.owner = map;
      this.position = position;
      // The translation puts the middle of the content's lower edge on the position. Pointer
      // events pass through, so a drag can start on a marker.
      this.element = add(
        map.pane,
        "div",
        `position:absolute;translate:-50% -100%;pointer-events:none;z-index:${zIndex}`,
      );
      this.element.append(content);
      map.markers.add(this);
      this.place();
    }
    place() {
      const { x, y } = this.owner.pixelOf(this.position);
      Object.assign(this.element.style, { left: `${x}px`, top: `${y}px` });
    }
    /**
     * Assigning null takes the marker off for good: out of the set, so that draw stops placing it,
     * and out of the page.
     */
    set map(_none: null) {
      this.owner.markers.delete(this);
      this.element.remove();
    }
  }

  const maps = { Map: PlainMap, marker: { AdvancedMarkerElement: Marker } };
  // Spreads what google already holds, so its other members survive; if it isn't there yet, the
  // spread adds nothing.
  Object.assign(window, { google: { ...Reflect.get(window, "google"), maps } });
}
