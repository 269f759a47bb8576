import { BufferGeometry, Group, Line, LineBasicMaterial, MathUtils, Mesh, MeshBasicMaterial } from "three";
import { CircleGeometry, InstancedMesh, PlaneGeometry, SRGBColorSpace, Texture, Vector2 } from "three";
import type { Material, Object3D } from "three";
import type { Glyphs, MapIcon, Picture } from "./glyphs";
import type { MapOptions, Point } from "./seat-map-data";

interface Look {
  color: string;
  opacity?: number;
  rotation?: number;
}

/** Everything is flat and at one depth, so what is drawn later, or with a higher order, lies on top. */
const FLAT = { transparent: true, depthTest: false, depthWrite: false };
/** A text's picture is this many times as high as the text's size. */
const LINE_HEIGHT = 1.9;

export const cornersOf = (width: number, height: number): Point[] =>
  [-1, 1, 1, -1].map((side, corner) => ({ x: (side * width) / 2, y: (corner < 2 ? height : -height) / 2 }));

/** Moves and turns an object; the angle is in degrees. */
export function placed<Shape extends Object3D>(shape: Shape, { x, y }: Point, rotation = 0): Shape {
  shape.position.set(x, y, 0);
  shape.rotation.z = MathUtils.degToRad(rotation);
  return shape;
}

export const groupOf = (...parts: Object3D[]): Group => parts.reduce<Group>((all, one) => all.add(one), new Group());

const textureOf = (image: Picture) => Object.assign(new Texture(image), { needsUpdate: true });
const planeFor = (image: Picture, height: number) => new PlaneGeometry((height * image.width) / image.height, height);

/** Makes the shapes of one map, in scene units, from materials and pictures that they share. */
export class Pen {
  readonly root = new Group();
  readonly #shared = new Map<string, Material | Texture>();

  constructor(
    readonly scale: number,
    readonly options: MapOptions,
    readonly glyphs: Glyphs,
  ) {}

  #once<Made extends Material | Texture>(key: string, make: () => Made): Made {
    if (!this.#shared.has(key)) this.#shared.set(key, make());
    return this.#shared.get(key) as Made;
  }

  /** Where a point of the map lies in the scene. */
  at({ x, y }: Point): Point {
    return this.offset({ x: x - this.options.center_x, y: y - this.options.center_y });
  }

  /** The same without the shift to the map's centre. */
  offset({ x, y }: Point): Point {
    return { x: x * this.scale, y: -y * this.scale };
  }

  fill(color: string, opacity = 1): MeshBasicMaterial {
    return this.#once(`fill ${color} ${opacity}`, () => new MeshBasicMaterial({ ...FLAT, color, opacity }));
  }

  stroke(color: string): LineBasicMaterial {
    return this.#once(`line ${color}`, () => new LineBasicMaterial({ ...FLAT, color }));
  }

  line(points: Point[], color: string): Line {
    return new Line(
      new BufferGeometry().setFromPoints(points.map(({ x, y }) => new Vector2(x, y))),
      this.stroke(color),
    );
  }

  outline(points: Point[], color: string): Line {
    return this.line([...points, points[0]!], color);
  }

  /** Width and height are map units. */
  rectangle(width: number, height: number, color: string, outlineColor?: string): Mesh {
    const size = [width * this.scale, height * this.scale] as const;
    const mesh = new Mesh(new PlaneGeometry(...size), this.fill(color));
    return outlineColor ? mesh.add(this.outline(cornersOf(...size), outlineColor)) : mesh;
  }

  /** The radius is map units; the angles, for a part of a disc, radians. */
  disc(radius: number, color: string, start = 0, length = 2 * Math.PI): Mesh {
    return new Mesh(new CircleGeometry(radius * this.scale, 32, start, length), this.fill(color));
  }

  arc(radius: number, color: string, start = 0, length = 2 * Math.PI): Line {
    const point = (angle: number) => new Vector2(Math.cos(angle), Math.sin(angle)).multiplyScalar(radius * this.scale);
    return this.line(
      Array.from({ length: 33 }, (_, step) => point(start + (length * step) / 32)),
      color,
    );
  }

  /** The height is scene units. */
  picture(name: string, image: Picture, height: number): Mesh {
    const map = this.#once(name, () => Object.assign(textureOf(image), { colorSpace: SRGBColorSpace }));
    const material = this.#once(`${name} material`, () => new MeshBasicMaterial({ ...FLAT, map }));
    return new Mesh(planeFor(image, height), material);
  }

  text(text: string, at: Point, look: Look & { size?: number }): void {
    const size = look.size ?? (this.options.seat_circle_radius * this.scale * 4) / 5;
    this.#letter(`text ${text}`, () => this.glyphs.text(text), at, { ...look, height: size * LINE_HEIGHT, order: 1 });
  }

  /** The size is map units. */
  icon(name: MapIcon, at: Point, color: string, size = 30, order = 1): void {
    this.#letter(`icon ${name}`, () => this.glyphs.icon(name), at, { color, height: size * this.scale, order });
  }

  #letter(name: string, draw: () => Picture, at: Point, look: Look & { height: number; order: number }): void {
    const { color, opacity = 1, rotation, height, order: renderOrder } = look;
    const alphaMap = this.#once(name, () => textureOf(draw()));
    const paint = () => new MeshBasicMaterial({ ...FLAT, alphaMap, color, opacity });
    const mesh = new Mesh(planeFor(alphaMap.image, height), this.#once(`${name} ${color} ${opacity}`, paint));
    this.root.add(Object.assign(placed(mesh, at, rotation), { name, renderOrder }));
  }

  dispose(): void {
    this.root.traverse((part) => {
      if (part instanceof Mesh || part instanceof Line) part.geometry.dispose();
      if (part instanceof InstancedMesh) part.dispose();
    });
    for (const shared of this.#shared.values()) shared.dispose();
  }
}
