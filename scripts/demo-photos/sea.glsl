// A low sun over the sea: its road of glitter, a line of foam, and wet sand.
const vec3 SUN = normalize(vec3(.03, .085, 1));

vec3 sky(vec3 d) {
  float high = max(d.y, 0.), off = length(d - SUN);
  vec3 colour = mix(vec3(.8, .33, .15), vec3(.36, .32, .33), ramp(0., .18, high));
  colour = mix(colour, vec3(.06, .17, .32), ramp(.08, .5, high));
  colour += vec3(1.2, .6, .18) * exp(-off * 9.) + vec3(3., 2., .8) * exp(-off * 42.);
  vec2 q = d.xz / (high + .07) * vec2(.7, 1.1) + 5.;
  float cover = clouded(q, 6);
  vec3 cloud = mix(vec3(1.05, .62, .38) + vec3(1.5, .9, .3) * exp(-off * 7.), vec3(.34, .27, .3), ramp(.56, .76, cover));
  return mix(colour, cloud, .85 * ramp(.47, .64, cover) * ramp(.02, .12, high));
}

float waves(vec2 p) {
  float height = .2 * noise(p * vec2(.08, .45)), strength = .12;
  p *= vec2(.55, 1.25);
  for (int i = 0; i < 5; i++) {
    height += strength * noise(p);
    p = mat2(1.95, .5, -.5, 1.95) * p + 3.;
    strength *= .48;
  }
  return height;
}

vec3 shoot(vec2 film) {
  vec3 from, along;
  aim(film, vec3(0, 1.5, 0), vec3(0, .55, 12), 1.25, .002, from, along);
  if (along.y > 0.) return .8 * sky(along) + vec3(9, 7, 4) * ramp(.018, .01, length(along - SUN));
  float far = -from.y / along.y;
  vec2 p = (from + along * far).xz;

  // How far out the point lies from the edge of the last wave.
  float out_ = p.y - 3.45 + .22 * p.x - 1.1 * clouded(vec2(p.x * .7, p.y * .3) + 4., 4);
  float rough = mix(.07, 1., ramp(0., 5., out_));
  vec2 slope = (vec2(waves(p + vec2(.01, 0)), waves(p + vec2(0, .01))) - waves(p)) * 100. * rough;
  if (out_ < 0.) slope += .05 * (vec2(noise(p * 70.), noise(p * 70. + 9.)) - .5);
  // From afar one sees the faces of the waves rather than their backs.
  vec3 normal = normalize(vec3(-slope.x, 1, -slope.y - .1 * ramp(5., 30., far)));
  vec3 mirrored = reflect(along, normal);
  mirrored.y = abs(mirrored.y);
  float mirror = .025 + .68 * pow(1. - max(dot(normal, -along), 0.), 4.5);

  vec3 sand = vec3(.12, .07, .036) * (.7 + .35 * noise(p * 130.) + .25 * clouded(p * 2., 3));
  vec3 water = mix(sand * vec3(.75, .95, 1.), vec3(.006, .06, .085), ramp(0., 3.5, out_));
  vec3 colour = mix(out_ < 0. ? sand : water, sky(mirrored), mirror * mix(.6, 1.9, ramp(-.7, -.1, out_)) * mix(1., .53, ramp(0., 1., out_)));
  colour += vec3(15, 8, 2.4) * mirror * ramp(.07, .01, length(mirrored - SUN)) * (out_ < 0. ? .6 : 1.);

  vec2 drift = p + .45 * vec2(clouded(p * 2.5, 4), clouded(p * 2.5 + 5., 4));
  vec3 net = cells(drift * vec2(3.6, 4.6));
  float churn = clouded(p * 9., 5), second = out_ - 2.9 - 1.8 * clouded(p * .45, 4);
  float amount = step(0., out_) * (.95 * exp(-out_ * 5.5) + .42 * exp(-out_ * .7));
  amount += ramp(-.08, .02, second) * (.9 * exp(-max(second, 0.) * 1.5) + .2 * exp(-max(second, 0.) * .3));
  float foam = ramp(.5, .85, amount + .3 * ramp(.22, 0., net.y - net.x) * min(amount * 4., 1.) + .9 * (churn - .5) * min(amount * 3., 1.));
  colour *= 1. - .45 * ramp(-.05, 0., out_) * step(out_, 0.) - .4 * ramp(-.3, -.04, second) * step(second, 0.);
  vec3 froth = mix(vec3(.3, .3, .34), vec3(.85, .68, .55), clamp(.55 + 3. * (churn - clouded(p * 9. + vec2(0, .25), 5)), 0., 1.));
  colour = mix(colour, froth * (1. + .5 * exp(-abs(film.x - .03) * 5.)), foam * .92);
  return .8 * mix(colour, sky(vec3(along.x, 0, along.z)), .5 * (1. - exp(-far * .003)));
}
