import { type Drawing, startDrawing } from './drawing';
import { makeDice } from './seeded';

/** What the engineers' cameras saw: drawn, since a photo would need somebody's boiler room. */
const SCENES = {
  oldBoiler(wall) {
    pipes(wall, '#a0623a');
    wall.box('#b9b2a3', 215, 70, 210, 260, 8);
    wall.box('#a49c8b', 230, 285, 180, 30, 4);
    wall.disc('#6b6458', 265, 300, 9);
    wall.disc('#6b6458', 375, 300, 9);
    wall.box('#57504a', 300, 292, 40, 16, 3);
    wall.line('#8a5a34', 5, [235, 330], [231, 352], [236, 371]);
    wall.line('#8a5a34', 4, [405, 240], [409, 285]);
    wall.disc('#dc2626', 320, 265, 6);
  },
  newBoiler(wall) {
    pipes(wall, '#c8754a');
    wall.box('#d5dbe1', 219, 76, 206, 260, 16);
    wall.box('#ffffff', 215, 70, 206, 260, 16);
    wall.box('#0f172a', 275, 270, 90, 34, 8);
    wall.line('#22d3ee', 4, [290, 287], [305, 287]);
    wall.disc('#22c55e', 345, 287, 5);
    wall.box('#e2e8f0', 290, 100, 60, 8, 4);
  },
  radiator(wall) {
    skirting(wall);
    wall.box('#ffffff', 110, 130, 420, 210, 10);
    for (let x = 130; x < 515; x += 24) wall.box('#dfe4ea', x, 145, 10, 180, 5);
    wall.line('#c8754a', 9, [92, 420], [92, 330], [115, 330]);
    wall.box('#f1f5f9', 78, 292, 28, 44, 8);
    wall.box('#94a3b8', 78, 318, 28, 6, 2);
  },
  leak(wall) {
    skirting(wall);
    wall.box('#ffffff', 230, 60, 460, 230, 10);
    for (let x = 255; x < 640; x += 30) wall.box('#dfe4ea', x, 78, 13, 194, 6);
    wall.line('#b0673d', 16, [165, 430], [165, 270], [235, 270]);
    wall.box('#cbd5e1', 140, 205, 50, 76, 12);
    wall.line('#4d7c5f', 7, [150, 284], [158, 300], [180, 300]);
    for (const y of [318, 352, 391]) wall.disc('#38bdf8', 181, y, 7);
    wall.box('#7dd3fc', 110, 425, 170, 16, 8);
  },
  sink(wall) {
    wall.box('#7c5a3c', 0, 0, 640, 46);
    wall.box('#94a3b8', 190, 46, 260, 70, 20);
    wall.box('#e2e8f0', 300, 116, 40, 60, 4);
    wall.line('#f8fafc', 34, [320, 180], [320, 290], [400, 290], [400, 220], [520, 220]);
    wall.line('#64748b', 8, [232, 110], [232, 300], [205, 400]);
    wall.line('#64748b', 8, [408, 110], [430, 170], [590, 170], [590, 440]);
    wall.box('#2563eb', 60, 330, 120, 110, 12);
    wall.box('#6f5136', 0, 440, 640, 40);
  },
  cylinder(wall) {
    wall.box('#9b7b5b', 0, 430, 640, 50);
    wall.box('#dbe3ea', 226, 46, 196, 380, 60);
    wall.box('#f8fafc', 220, 40, 190, 386, 60);
    wall.box('#0f766e', 250, 210, 130, 66, 6);
    wall.line('#ccfbf1', 5, [268, 232], [340, 232]);
    wall.line('#ccfbf1', 5, [268, 252], [318, 252]);
    wall.line('#c8754a', 12, [315, 40], [315, 0]);
    wall.line('#c8754a', 12, [410, 370], [520, 370], [520, 0]);
    wall.disc('#dc2626', 520, 180, 17);
    wall.disc('#fecaca', 520, 180, 7);
  },
  meter(wall) {
    wall.line('#d4b44a', 14, [0, 380], [230, 380], [230, 300]);
    wall.line('#d4b44a', 14, [410, 300], [410, 380], [640, 380]);
    wall.box('#e7e5e4', 200, 100, 240, 210, 18);
    wall.box('#292524', 235, 140, 170, 46, 6);
    for (let x = 247; x < 390; x += 31) wall.box('#fafaf9', x, 148, 20, 30, 3);
    wall.box('#a8a29e', 235, 215, 170, 8, 4);
    wall.box('#a8a29e', 235, 238, 110, 8, 4);
    wall.line('#dc2626', 12, [115, 372], [165, 372]);
    wall.disc('#78716c', 140, 380, 13);
  },
} satisfies Record<string, (wall: Drawing) => void>;
export type Scene = keyof typeof SCENES;

function pipes(wall: Drawing, copper: string) {
  for (const x of [250, 285, 320, 355, 390]) wall.line(copper, 10, [x, 320], [x, 480]);
  wall.box('#e5e7eb', 290, 0, 60, 75);
}

function skirting(wall: Drawing) {
  wall.box('#b08968', 0, 430, 640, 50);
  wall.box('#f8fafc', 0, 400, 640, 30);
}

/** Drawn when somebody looks at it, so that the many photos of the sample cost its start nothing. */
export function photoOf(scene: Scene) {
  let bytes: Uint8Array<ArrayBuffer> | undefined;
  return {
    type: 'image/png',
    get bytes() {
      if (!bytes) {
        const wall = startDrawing(640, 480, '#cfd8d3');
        for (let y = 0; y < 480; y += 80) wall.line('#c2ccc6', 2, [0, y], [640, y]);
        SCENES[scene](wall);
        bytes = wall.toPng();
      }
      return bytes;
    },
  };
}

/** A name written with a finger, as the sign-off keeps it; each hand has its own. */
export function signature(hand: string): string {
  const dice = makeDice(hand);
  const paper = startDrawing(300, 110, '#ffffff');
  const letters = dice.between(5, 9);
  const heights = Array.from({ length: letters }, (_, letter) => (letter === 0 ? 34 : dice.between(6, 24)));
  const stroke = Array.from({ length: letters * 12 }, (_, step): [number, number] => {
    const turn = (step / 12) * 2 * Math.PI;
    const height = heights[Math.floor(step / 12)] ?? 0;
    return [
      36 + (step / 12) * (220 / letters) + 9 * Math.sin(turn),
      62 - height * (1 - Math.cos(turn)) * 0.6,
    ];
  });
  paper.line('#000000', 2, ...stroke);
  paper.line('#000000', 2, [30, 80], [dice.between(180, 270), dice.between(74, 86)]);
  return `data:image/png;base64,${Buffer.from(paper.toPng()).toString('base64')}`;
}
