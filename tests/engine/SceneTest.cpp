/*
 * Frames run by hand drive a small scene, and the tests read off which messages its objects got
 * and in what order. A behaviour writes its messages into one string shared by the whole program,
 * and the fixture hands that string out and empties it, so an expectation covers just the time
 * since the last reading. Other tests look at the hierarchy itself: who is found, in which order
 * components are listed, and how places follow from a parent.
 */
#include "engine/Scene.h"
#include "engine/Behaviour.h"
#include "engine/Camera.h"
#include "engine/GameObject.h"
#include "engine/Host.h"
#include "foundation/Log.h"
#include "foundation/Quaternions.h"

#include <gtest/gtest.h>
#include <string>

using namespace engine;

namespace {

// One string for all witnesses, so the order between several objects and cameras shows as well as
// the order within one.
std::string story;

struct Witness : Behaviour {
    void Awake() override { story += "awake "; }
    void OnEnable() override { story += "on "; }
    void Start() override { story += "start "; }
    void Update() override { story += "update "; }
    void LateUpdate() override { story += "late "; }
    // The name is opened here and closed in AfterCameraRender, so "<first> <second> " can come
    // about only if one camera is finished before the next begins.
    void BeforeCameraRender(Camera& camera) override { story += "<" + camera.GetGameObject().name; }
    void AfterCameraRender(Camera& camera) override {
        EXPECT_EQ(Camera::Current(), &camera);
        story += "> ";
    }
    void OnDisable() override { story += "off "; }
};

struct SceneTest : testing::Test {
    SceneTest() { story.clear(); }
    // Taking the text also empties it; a call whose result is dropped serves to forget what came
    // before.
    std::string Told() { return std::exchange(story, {}); }
    Host host;
};

} // namespace

TEST_F(SceneTest, MessagesComeInOrder) {
    // The camera with the greater depth is created first, so "<first> <second>" shows that depth
    // decides and not the order of creation.
    GameObject::Create("second").AddComponent<Camera>().depth = 2;
    GameObject::Create("first").AddComponent<Camera>().depth = 1;
    GameObject& object = GameObject::Create("object");
    auto& witness = object.AddComponent<Witness>();
    // Both messages come from within AddComponent, before any frame has run. Start waits for the
    // first frame.
    EXPECT_EQ(Told(), "awake on ");
    host.Frame(0.01);
    EXPECT_EQ(Told(), "start update late <first> <second> ");
    // Switching off and on tells at once. The frame in between adds nothing, not even the camera
    // messages, and neither Awake nor Start comes a second time.
    witness.SetEnabled(false);
    host.Frame(0.01);
    witness.SetEnabled(true);
    EXPECT_EQ(Told(), "off on ");
    host.Frame(0.01);
    EXPECT_EQ(Told(), "update late <first> <second> ");
    object.Destroy();
    EXPECT_EQ(Told(), "off ");
    host.Frame(0.01);
    EXPECT_EQ(Told(), "");
}

TEST_F(SceneTest, InactiveParentsHoldTheirChildren) {
    GameObject& parent = GameObject::Create("parent");
    // The parent is off before the child exists, so the child's witness hears nothing until the
    // parent is switched on.
    parent.SetActive(false);
    GameObject& child = GameObject::Create("child", &parent.GetTransform());
    child.AddComponent<Witness>();
    EXPECT_EQ(Told(), "");
    EXPECT_TRUE(child.ActiveSelf());
    EXPECT_FALSE(child.ActiveInHierarchy());
    EXPECT_EQ(GameObject::Find("child"), nullptr);
    // The search passes over inactive objects unless its argument is true.
    EXPECT_EQ(parent.GetComponentInChildren<Witness>(), nullptr);
    EXPECT_NE(parent.GetComponentInChildren<Witness>(true), nullptr);
    parent.SetActive(true);
    EXPECT_EQ(Told(), "awake on ");
    EXPECT_EQ(GameObject::Find("child"), &child);
    EXPECT_EQ(parent.GetTransform().Find("child"), &child.GetTransform());
    parent.Destroy();
    EXPECT_EQ(Told(), "off ");
    EXPECT_EQ(GameObject::Find("child"), nullptr);
}

TEST_F(SceneTest, ComponentsAreListedFromTheTopInTheOrderOfChildren) {
    GameObject& row = GameObject::Create("row");
    std::vector<Witness*> expected{&row.AddComponent<Witness>()};
    GameObject& left = GameObject::Create("left", &row.GetTransform());
    GameObject& right = GameObject::Create("right", &row.GetTransform());
    // The right witness is added before the left one, so the expected order of row, left, inner,
    // right can't come from the order in which components were made.
    auto& last = right.AddComponent<Witness>();
    expected.push_back(&left.AddComponent<Witness>());
    expected.push_back(&GameObject::Create("inner", &left.GetTransform()).AddComponent<Witness>());
    expected.push_back(&last);
    EXPECT_EQ(row.GetComponentsInChildren<Witness>(), expected);
    // As first sibling the right object follows directly after the row's own witness, at index 1.
    right.GetTransform().SetAsFirstSibling();
    EXPECT_EQ(row.GetComponentsInChildren<Witness>()[1], &last);
}

TEST_F(SceneTest, AnErrorEndsOnlyThatMessage) {
    // The exception ends up in the log under the name of its object, and the witness created after
    // it still gets its Update in the same frame.
    struct Broken : Behaviour {
        void Update() override { throw std::runtime_error("out of range"); }
    };
    GameObject::Create("broken").AddComponent<Broken>();
    GameObject::Create("sound").AddComponent<Witness>();
    LogCapture log;
    host.Frame(0.01);
    EXPECT_TRUE(log.Contains("broken: out of range"));
    EXPECT_NE(Told().find("update"), std::string::npos);
}

TEST_F(SceneTest, LoadingASceneReplacesTheObjectsBetweenFrames) {
    Scene::Register("Next", [] { GameObject::Create("new"); });
    GameObject& old = GameObject::Create("old");
    old.AddComponent<Witness>();
    // Load only notes the wish: the old object is still found afterwards and goes in the next
    // frame.
    Scene::Load("Next");
    EXPECT_NE(GameObject::Find("old"), nullptr);
    Told();
    host.Frame(0.01);
    // There is no "start" or "update" before the "off", so the exchange comes before the frame's
    // other messages.
    EXPECT_EQ(Told(), "off ");
    EXPECT_EQ(GameObject::Find("old"), nullptr);
    EXPECT_NE(GameObject::Find("new"), nullptr);
    EXPECT_THROW(Scene::Load("Nowhere"), std::logic_error);
}

TEST_F(SceneTest, PlacesAreSeenFromTheParent) {
    GameObject& parent = GameObject::Create("parent");
    parent.GetTransform().localPosition = {10, 0, 0};
    parent.GetTransform().SetEulerAngles({0, 90, 0});
    parent.GetTransform().localScale = {2, 2, 2};
    GameObject& child = GameObject::Create("child", &parent.GetTransform());
    child.GetTransform().localPosition = {0, 0, 3};
    auto near = [](Vector3 a, Vector3 b) { return Length(a - b) < 1e-4f; };
    // The child's 3 along z become 6 through the scale, the quarter turn about y lays them along
    // x, and the parent's 10 make 16.
    EXPECT_TRUE(near(child.GetTransform().Position(), {16, 0, 0}));
    // Leaving the parent keeps the place in the world, so the local values now hold what the
    // parent contributed before.
    child.GetTransform().SetParent(nullptr);
    EXPECT_TRUE(near(child.GetTransform().localPosition, {16, 0, 0}));
    EXPECT_TRUE(near(child.GetTransform().EulerAngles(), {0, 90, 0}));
    EXPECT_THROW(parent.GetTransform().SetParent(&parent.GetTransform()), std::logic_error);
    // Angles survive the way through a rotation and come back between 0 and 360, thus 300 and not
    // -60. At a pitch of 90 yaw and roll turn about the same axis, and the whole turn is expected
    // in the yaw.
    for (Vector3 angles : {Vector3{30, 200, 10}, {90, 40, 0}, {300, 0, 350}})
        EXPECT_LT(Length(EulerAngles(EulerRotation(angles)) - angles), 0.05f) << angles.x;
}
